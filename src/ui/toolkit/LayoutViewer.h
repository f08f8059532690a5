#pragma once
// Shows one layout by itself: kestrev --layout NAME [--language Chinese]. tools/draw-layout makes a picture.

namespace LayoutViewer {
bool IsAskedFor();
void Start();
}  // namespace LayoutViewer
