#pragma once
// For those who remember what stands above an object of the scene.

namespace Scene {

// Another number whenever an object was put under another one.
unsigned HierarchyVersion();

}  // namespace Scene
