#pragma once
// Shows a single layout: kestrev --layout NAME [--language Chinese]. tools/draw-layout saves it as an image.

namespace LayoutViewer {
bool IsRequested();
void Start();
}  // namespace LayoutViewer
