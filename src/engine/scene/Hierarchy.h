#pragma once
// For code that caches what it found among an object's parents.

namespace Scene {

// Changes whenever an object has been moved to another parent.
unsigned HierarchyVersion();

}  // namespace Scene
