#pragma once
// For code that caches the results of searching an object's parents.

namespace Scene {

// Changes whenever an object has been moved to another parent.
unsigned HierarchyVersion();

}  // namespace Scene
