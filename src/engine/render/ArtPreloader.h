#pragma once
// Cuts drawings into triangles in a background thread while the game starts. It is about a second of work in
// all, which would otherwise delay screens when they first open.

#include <memory>

#include "engine/render/Art.h"

namespace ArtPreloader {
void Begin(std::vector<std::string> folders);                      // folders in assets/, in this order
void WaitUntilDone();                                              // waits until all drawings are cut
void End();                                                        // stops after the current drawing
std::unique_ptr<Art> Take(const std::string& path, bool asSheet);  // null: the caller has to cut it
}  // namespace ArtPreloader
