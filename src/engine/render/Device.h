#pragma once
// Draws the world and the canvas, into a window or without a display: with OpenGL ES 3, or in software if
// there is no graphics card.

#include <string>
#include <vector>

#include "engine/core/Math.h"

namespace Device {
// `window`: the SDL_Window in which DrawFrame shows the image. If it was made for OpenGL, the device uses
// OpenGL ES 3, otherwise it draws in software. `offscreen`: draws into memory, without a display. Returns
// false and logs an error if the machine can't draw at all.
bool Start(int width, int height, bool offscreen, void* window = nullptr);
void Resize(int width, int height);
void DrawFrame();                              // draws the scene, the canvas, DebugGui and Overlay
bool SaveScreenshot(const std::string& file);  // the last frame, as PNG
struct Pixels {
    int width = 0, height = 0;
    std::vector<std::uint8_t> colors;  // red, green, blue, alpha; rows from bottom to top
};
Pixels ReadFrame();  // the last frame; without pixels if nothing can be drawn
bool SavePng(const Pixels& pixels, const std::string& file);
// Colours of the letterbox, a curtain that is drawn where the image doesn't fill the window. Black by
// default.
void SetLetterboxColors(Color cloth, Color fold, Color hem);
void Stop();
std::string GraphicsName();  // the name that the driver reports; "none": drawn in software, "": not started

struct FrameStatistics {
    int drawCalls = 0, triangles = 0;
    double cpuSeconds = 0;  // spent on gathering triangles and glyphs, without the driver's work
};
const FrameStatistics& LastFrameStatistics();
}  // namespace Device
