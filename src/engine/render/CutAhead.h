#pragma once
// Cuts drawings into triangles while the game begins, in a thread of its own: a second's work, for which
// nobody then waits when a room first opens.

#include <memory>

#include "engine/render/Art.h"

namespace CutAhead {
void Begin(std::vector<std::string> folders);                      // of the assets, in this order
void Finish();                                                     // waits until all is cut
void End();                                                        // also when there is more to cut
std::unique_ptr<Art> Take(const std::string& path, bool asSheet);  // null: it must be cut now
}  // namespace CutAhead
