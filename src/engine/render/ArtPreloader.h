#pragma once
// Loads drawings and cuts them into triangles in a background thread while the game starts. That is about a
// second of work, which would otherwise delay screens when they first open.

#include <memory>

#include "engine/render/Art.h"

namespace ArtPreloader {
void Begin(std::vector<std::string> folders);  // folders in assets/, in this order
void WaitUntilDone();
void End();                                                          // stops after the current drawing
std::unique_ptr<Art> Take(const std::string& path, bool asScenery);  // null: the caller has to load it
}  // namespace ArtPreloader
