#include "engine/host/Window.h"

#include <GLES3/gl3.h>
#include <SDL.h>
#include <png.h>

#include <algorithm>
#include <map>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/host/Files.h"
#include "engine/host/Preferences.h"
#include "engine/host/Screen.h"
#include "engine/input/Input.h"

namespace {

SDL_Window* window = nullptr;
std::vector<SDL_GameController*> controllers;  // all that are connected; each can be used
bool isClosing = false, isHidden = false;
constexpr SDL_JoystickID NO_DEVICE = -2, MOUSE = -1;
SDL_JoystickID holdingDevice = NO_DEVICE;  // the device whose button is held; controllers have IDs from 0
Vector2 pointer{0}, pressPosition{0};      // virtual pixels
double cursorDrawnUntil = 0;               // until when the controller's cursor is drawn, in real time
std::map<SDL_FingerID, int> fingers;       // SDL's finger IDs and our numbers, which start at 0

Vector2 ToScreen(float x, float y) {  // x, y: 0 to 1 across the window, y down
    const Vector2 size = Window::Size();
    const Rect picture = Host::ViewportArea(size);
    return (Vector2(x, 1 - y) * size - picture.min) / picture.Size() * Host::ScreenSize();
}

Vector2 MouseToScreen(int x, int y) {
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    return ToScreen((float(x) + 0.5f) / float(width), (float(y) + 0.5f) / float(height));
}

constexpr const char* FULL_SCREEN = "full_screen";  // key of the stored choice

void ToggleFullScreen() {
    const bool wasFull = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN_DESKTOP;
    SDL_SetWindowFullscreen(window, wasFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    Preferences::SetInt(FULL_SCREEN, !wasFull);
}

bool MayPoint(SDL_JoystickID who) {  // while one device holds a button, the others can't move the pointer
    return holdingDevice == NO_DEVICE || holdingDevice == who;
}

void MovePointer(Vector2 position) {
    pointer = position;
    Input::SetIsMouse(true);
    Input::SendHover(pointer);
    if (holdingDevice != NO_DEVICE) Input::SendTouch(0, TouchPhase::Moved, pointer);
}

// Shows and moves the controller's cursor. Wayland doesn't let programs move the mouse cursor, so controllers
// get a cursor of their own.
void MoveControllerCursor(Vector2 way = Vector2(0)) {
    constexpr double REST_SECONDS = 3;    // without input, until the cursor disappears
    constexpr float VISIBLE_PIXELS = 30;  // pixels of the cursor that stay visible at the edges
    cursorDrawnUntil = Clock::RealTime() + REST_SECONDS;
    const bool hadMouse = SDL_ShowCursor(SDL_DISABLE) == SDL_ENABLE;
    if (hadMouse && !SDL_GetMouseFocus()) pointer = Host::ScreenSize() * 0.5f;
    MovePointer(glm::clamp(pointer + way, Vector2(0, VISIBLE_PIXELS),
                           Host::ScreenSize() - Vector2(VISIBLE_PIXELS, 0)));
}

void HandlePress(SDL_JoystickID who, bool isDown) {
    if (holdingDevice != (isDown ? NO_DEVICE : who)) return;
    holdingDevice = isDown ? who : NO_DEVICE;
    Input::SendTouch(0, isDown ? TouchPhase::Began : TouchPhase::Ended, pointer);
    if (isDown)
        pressPosition = pointer;
    else if (who != MOUSE)
        MovePointer(pressPosition);  // back to where the drag began, which takes long with a stick
}

void HandleMouseMove(int x, int y) {
    if (!MayPoint(MOUSE)) return;
    SDL_ShowCursor(SDL_ENABLE);
    cursorDrawnUntil = 0;
    MovePointer(MouseToScreen(x, y));
}

// If the window loses the focus while the mouse button is held, the release may never be reported. The
// pointer returns to where the press began, so that a drawn bow doesn't shoot.
void CancelMousePress() {
    MovePointer(pressPosition);
    holdingDevice = NO_DEVICE;
    Input::SendTouch(0, TouchPhase::Cancelled, pointer);
}

void HandleFinger(const SDL_TouchFingerEvent& event) {
    Input::SetIsMouse(false);
    cursorDrawnUntil = 0;
    Vector2 position = ToScreen(event.x, event.y);
    if (event.type == SDL_FINGERDOWN) {
        // Finger 0 is taken while a mouse or controller button is held.
        int number = holdingDevice == NO_DEVICE ? 0 : 1;
        auto isUsed = [&](const auto& finger) { return finger.second == number; };
        while (std::any_of(fingers.begin(), fingers.end(), isUsed)) ++number;
        fingers[event.fingerId] = number;
        return Input::SendTouch(number, TouchPhase::Began, position);
    }
    auto found = fingers.find(event.fingerId);
    if (found == fingers.end()) return;
    Input::SendTouch(found->second, event.type == SDL_FINGERUP ? TouchPhase::Ended : TouchPhase::Moved,
                     position);
    if (event.type == SDL_FINGERUP) fingers.erase(found);
}

void HandleKey(const SDL_KeyboardEvent& event) {
    bool isDown = event.type == SDL_KEYDOWN;
    if (isDown && event.repeat) return;
    SDL_Keycode key = event.keysym.sym;
    if (isDown && (key == SDLK_F11 || (key == SDLK_RETURN && event.keysym.mod & KMOD_ALT)))
        return ToggleFullScreen();
    Input::SendKey(key == SDLK_AC_BACK ? "Escape" : SDL_GetKeyName(key), isDown);
}

constexpr const char *MOUSE_RIGHT = "MouseRight", *WHEEL_UP = "WheelUp", *WHEEL_DOWN = "WheelDown";

// The left stick moves the pointer, A presses, B and Start go back, and the D-pad scrolls like the mouse
// wheel.
void HandleControllerButton(const SDL_ControllerButtonEvent& event) {
    const bool isDown = event.type == SDL_CONTROLLERBUTTONDOWN;
    if (MayPoint(event.which)) MoveControllerCursor();
    switch (event.button) {
        case SDL_CONTROLLER_BUTTON_A:
            return HandlePress(event.which, isDown);
        case SDL_CONTROLLER_BUTTON_B:
        case SDL_CONTROLLER_BUTTON_START:
            return Input::SendKey("Escape", isDown);
        case SDL_CONTROLLER_BUTTON_DPAD_LEFT:
            return Input::SendKey(WHEEL_UP, isDown);
        case SDL_CONTROLLER_BUTTON_DPAD_RIGHT:
            return Input::SendKey(WHEEL_DOWN, isDown);
    }
}

void PollControllerSticks() {
    constexpr float DEAD_ZONE = 0.2f, PIXELS_PER_SECOND = 1400;
    Vector2 stick(0);
    for (SDL_GameController* one : controllers) {
        if (!MayPoint(SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(one)))) continue;
        auto axis = [one](SDL_GameControllerAxis which) {
            return float(SDL_GameControllerGetAxis(one, which)) / 32768;
        };
        const Vector2 its(axis(SDL_CONTROLLER_AXIS_LEFTX), axis(SDL_CONTROLLER_AXIS_LEFTY));
        if (Length(its) > Length(stick)) stick = its;
    }
    float tilt = Length(stick);
    if (tilt < DEAD_ZONE) return;
    // The speed grows with the square of the tilt, so that small tilts aim precisely.
    MoveControllerCursor(Vector2(stick.x, -stick.y) * tilt * PIXELS_PER_SECOND * Clock::UnscaledDeltaTime());
}

void HandleWindowEvent(const SDL_WindowEvent& event) {
    switch (event.event) {
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_HIDDEN:
            isHidden = true;
            holdingDevice = NO_DEVICE;  // the release may never be reported
            SDL_EnableScreenSaver();    // the game isn't visible
            break;
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_SHOWN:
            isHidden = false;
            SDL_DisableScreenSaver();
            break;
        case SDL_WINDOWEVENT_LEAVE:
        case SDL_WINDOWEVENT_FOCUS_LOST:
            if (holdingDevice == MOUSE && !SDL_GetMouseFocus() && !SDL_GetKeyboardFocus()) CancelMousePress();
            break;
        default:  // ignores MAXIMIZED: a minimised window reports it when its taskbar entry flashes
            break;
    }
}

void Take(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT:
            isClosing = true;
            break;
        case SDL_WINDOWEVENT:
            HandleWindowEvent(event.window);
            break;
        case SDL_MOUSEMOTION:
            // SDL also reports a movement when the window appears below the mouse. While a controller is in
            // use, only real movements count.
            if (event.motion.xrel || event.motion.yrel || SDL_ShowCursor(SDL_QUERY) == SDL_ENABLE)
                HandleMouseMove(event.motion.x, event.motion.y);
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT) {
                HandleMouseMove(event.button.x, event.button.y);
                HandlePress(MOUSE, event.type == SDL_MOUSEBUTTONDOWN);
            } else if (event.button.button == SDL_BUTTON_RIGHT) {
                Input::SendKey(MOUSE_RIGHT, event.type == SDL_MOUSEBUTTONDOWN);
            }
            break;
        case SDL_MOUSEWHEEL:  // each wheel event counts as one key press
            if (const int notches = event.wheel.x - event.wheel.y)
                for (bool isDown : {true, false}) Input::SendKey(notches > 0 ? WHEEL_DOWN : WHEEL_UP, isDown);
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            HandleFinger(event.tfinger);
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            HandleKey(event.key);
            break;
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP:
            HandleControllerButton(event.cbutton);
            break;
        case SDL_CONTROLLERDEVICEADDED:
            if (SDL_GameController* one = SDL_GameControllerOpen(event.cdevice.which))
                controllers.push_back(one);
            break;
        case SDL_CONTROLLERDEVICEREMOVED:
            if (SDL_GameController* one = SDL_GameControllerFromInstanceID(event.cdevice.which);
                std::erase(controllers, one) > 0)
                SDL_GameControllerClose(one);
            break;
        default:
            break;
    }
}

SDL_Window* MakeWindow(const std::string& title, Uint32 flags, int samples = 0) {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, samples > 0);
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, samples);

    SDL_Rect room{0, 0, 1600, 900};
    SDL_GetDisplayUsableBounds(0, &room);
    int height = std::min(room.h, room.w * 9 / 16) * 4 / 5;
    return SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, height * 16 / 9,
                            height,
                            flags | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_HIDDEN);
}

// Loading a driver is slow, so it is skipped if there is no graphics card.
bool MayHaveGraphicsCard() {
    constexpr const char* DEVICES[] = {"/dev/dri", "/dev/nvidiactl", "/dev/dxg"};
    return std::any_of(std::begin(DEVICES), std::end(DEVICES), Files::Exists);
}
// False if the current context is a software renderer.
bool HasGraphicsCard() {
    const GLubyte* name = glGetString(GL_RENDERER);
    const std::string renderer = name ? reinterpret_cast<const char*>(name) : "";
    for (const char* software : {"llvmpipe", "softpipe", "swrast", "SwiftShader"})
        if (renderer.find(software) != std::string::npos) return false;
    return true;
}

void ShowIcon(const std::string& file) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_file(&png, file.c_str())) return;
    png.format = PNG_FORMAT_RGBA;
    std::vector<png_byte> pixels(PNG_IMAGE_SIZE(png));
    const int width = int(png.width), height = int(png.height);
    if (!png_image_finish_read(&png, nullptr, pixels.data(), 0, nullptr)) return png_image_free(&png);
    SDL_Surface* picture = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), width, height, 32, width * 4,
                                                              SDL_PIXELFORMAT_RGBA32);
    if (picture) SDL_SetWindowIcon(window, picture);
    SDL_FreeSurface(picture);
}

}  // namespace

std::string Window::Open(const std::string& title, const std::string& icon) {
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // the host has its own
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // no mouse events for touches
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");  // no touch events for the mouse
    SDL_SetHint(SDL_HINT_VIDEO_MINIMIZE_ON_FOCUS_LOSS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // a click that focuses the window isn't ignored
    SDL_SetHint(SDL_HINT_APP_NAME, title.c_str());
    SDL_setenv("SDL_VIDEO_X11_WMCLASS", title.c_str(), 0);  // its name in taskbars
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");  // GLX ends the program when a driver can't be loaded

    if (SDL_Init(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER) != 0) return SDL_GetError();
    // Without a display, SDL chooses its offscreen driver. That is an error, unless a test has asked for it.
    const char* driver = SDL_GetCurrentVideoDriver();
    if (!SDL_GetHint(SDL_HINT_VIDEODRIVER) && driver && SDL_strcmp(driver, "offscreen") == 0)
        return "there is no display";

    window = MayHaveGraphicsCard() ? MakeWindow(title, SDL_WINDOW_OPENGL) : nullptr;
    // Device takes over the context that is current at the end of this function, if any.
    SDL_GLContext context = window ? SDL_GL_CreateContext(window) : nullptr;
    // Now the driver is known, and this window has never been visible. Replace it by one that suits the
    // driver: with antialiasing, or without OpenGL if there is only a software renderer.
    if (context && HasGraphicsCard()) {
        SDL_Window* finer = MakeWindow(title, SDL_WINDOW_OPENGL, 4);  // with 4x antialiasing
        if (finer && SDL_GL_CreateContext(finer)) {
            SDL_GL_DeleteContext(context);
            SDL_DestroyWindow(std::exchange(window, finer));
        } else {
            if (finer) SDL_DestroyWindow(finer);
            SDL_GL_MakeCurrent(window, context);
        }
    } else {
        if (context) SDL_GL_DeleteContext(context);
        if (window) SDL_DestroyWindow(window);
        window = MakeWindow(title, 0);
        if (!window) return SDL_GetError();
    }
    SDL_SetWindowMinimumSize(window, 640, 360);
    SDL_ShowWindow(window);
    if (Preferences::GetInt(FULL_SCREEN)) ToggleFullScreen();
    ShowIcon(icon);
    isClosing = isHidden = false;
    holdingDevice = NO_DEVICE;
    fingers.clear();
    return "";
}

void Window::Close() {
    for (SDL_GameController* one : std::exchange(controllers, {})) SDL_GameControllerClose(one);
    if (window) SDL_DestroyWindow(window);
    window = nullptr;
    SDL_Quit();
}

void* Window::Handle() {
    return window;
}

void Window::ShowMessage(const std::string& title, const std::string& text) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), window);
}

Vector2 Window::Size() {
    int width = 0, height = 0;
    SDL_GetWindowSizeInPixels(window, &width, &height);
    return {std::max(width, 1), std::max(height, 1)};
}

double Window::SecondsPerFrame() {
    SDL_DisplayMode mode{};
    SDL_GetCurrentDisplayMode(std::max(0, SDL_GetWindowDisplayIndex(window)), &mode);
    return 1.0 / (mode.refresh_rate > 0 ? mode.refresh_rate : 60);
}

void Window::Poll() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) Take(event);
    PollControllerSticks();
}

std::string Window::KeyName(const std::string& name) {
    for (const char* key : {MOUSE_RIGHT, WHEEL_UP, WHEEL_DOWN})
        if (name == key) return name;
    return SDL_GetKeyName(SDL_GetKeyFromName(name.c_str()));
}
void Window::WaitForEvent(double seconds) {
    SDL_WaitEventTimeout(nullptr, int(seconds * 1000));
}

bool Window::IsClosing() {
    return isClosing;
}
bool Window::IsHidden() {
    return isHidden;
}

bool Window::IsPointerDrawn() {
    return window && (holdingDevice > MOUSE || Clock::RealTime() < cursorDrawnUntil);
}

bool Window::Rumble(float strength, float seconds) {
    auto force = Uint16(std::clamp(strength, 0.f, 1.f) * 65535);
    return std::ranges::count_if(controllers, [&](SDL_GameController* one) {
               return SDL_GameControllerRumble(one, force, force, Uint32(seconds * 1000)) == 0;
           }) > 0;
}
void Window::RequestAttention() {
    if (window) SDL_FlashWindow(window, SDL_FLASH_UNTIL_FOCUSED);
}
void Window::BringToFront() {
    if (!window) return;
    SDL_RestoreWindow(window);
    SDL_RaiseWindow(window);
}
bool Window::CopyToClipboard(const std::string& text) {
    return window && SDL_SetClipboardText(text.c_str()) == 0;
}
bool Window::OpenInBrowser(const std::string& address) {
    return window && SDL_OpenURL(address.c_str()) == 0;
}
