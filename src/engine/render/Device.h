#pragma once
// Draws the world and the canvas, in a window or without a display: with OpenGL ES 3, or with the processor
// alone where there is no graphics card.

#include <string>
#include <vector>

#include "engine/core/Math.h"

namespace Device {
// The window: an SDL_Window that the host made, in which DrawFrame shows the picture. Where it is one for
// OpenGL ES 3, the device makes its context; in any other the processor paints. Offscreen it draws into
// memory, without a display. False, with a message, when the machine can't draw at all; the game then runs on
// without pictures.
bool Start(int width, int height, bool offscreen, void* window = nullptr);
void Resize(int width, int height);
void DrawFrame();                           // the scene, the canvas, DebugGui::Draw, Overlay::Draw
bool SavePicture(const std::string& file);  // the picture last drawn, as PNG
struct Pixels {
    int width = 0, height = 0;
    std::vector<std::uint8_t> colors;  // red, green, blue, alpha; rows from bottom to top
};
Pixels ReadPicture();  // the picture last drawn; without pixels where nothing can be drawn
bool SavePng(const Pixels& pixels, const std::string& file);
// The curtain beside a picture that doesn't fill its window: cloth, folds and hem. Black until it is set.
void SetDrapes(Color cloth, Color fold, Color hem);
void Stop();
std::string GraphicsName();  // as its driver calls it; empty while nothing is drawn

struct Figures {
    int drawCalls = 0, triangles = 0;
    double cpuSeconds = 0;  // until the driver got the last call
};
const Figures& LastFrame();
}  // namespace Device
