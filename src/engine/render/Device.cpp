/*
 * Draws the frames of the game, into a window or into images, with OpenGL ES or with a software
 * renderer if the window wasn't made for OpenGL. DrawFrame has Gather collect the scene and the
 * user interface in a FrameList, then either paints that list in software or uploads its vertices
 * and draws its batches. The list and the buffers stay as they are until the next frame, so
 * ReadFrame can draw the same frame again. Everything hangs on the one global `device`, which
 * Start fills and Stop resets. The OpenGL functions need its context to be current in the calling
 * thread.
 */
#include "engine/render/Device.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl3.h>
#include <SDL.h>
#include <png.h>

#include "engine/core/Log.h"
#include "engine/host/Overlay.h"
#include "engine/host/Screen.h"
#include "engine/render/FrameList.h"
#include "engine/render/GlyphAtlas.h"
#include "engine/render/RenderScene.h"
#include "engine/render/SoftwareRenderer.h"
#include "engine/render/Target.h"
#include "engine/ui/DebugGui.h"
#include "engine/ui/Widgets.h"

namespace {

constexpr int SAMPLES = 4;  // per pixel, for images that are read back

// Shows software-rendered frames in a window.
class SoftwareWindow {
public:
    SoftwareWindow(SDL_Window* window, int width, int height)
        : painter(width, height), window(window), width(width), height(height) {
        // Except on Wayland, SDL can show an image without a graphics driver.
        if (std::string_view(SDL_GetCurrentVideoDriver()) != "wayland")
            SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    }
    bool Show() const {
        // Fetched for each frame, because SDL replaces the surface when the window changes its
        // size.
        SDL_Surface* shown = SDL_GetWindowSurface(window);
        return shown &&
               SDL_ConvertPixels(std::min(width, shown->w), std::min(height, shown->h),
                                 SDL_PIXELFORMAT_RGB888, painter.Pixels().data(), painter.Stride() * 4,
                                 shown->format->format, shown->pixels, shown->pitch) == 0 &&
               SDL_UpdateWindowSurface(window) == 0;
    }

    SoftwareRenderer painter;

private:
    SDL_Window* const window;
    const int width, height;
};

// Vertex positions are in virtual pixels of the screen. The vertex shader premultiplies alpha. FLAT is "flat"
// for triangles of a single colour: without a graphics card, interpolating three equal colours takes a fifth
// of the time for a frame.
constexpr const char* VERTEX_SHADER = R"(
    uniform vec2 screen;
    in vec2 position, texCoord;
    in vec4 color;
    FLAT out vec4 ink;
    out vec2 spot;
    void main() {
        ink = vec4(color.rgb * color.a, color.a);
        spot = texCoord;
        gl_Position = vec4(position / screen * 2.0 - 1.0, 0.0, 1.0);
    })";
constexpr const char* SHAPE_SHADER = R"(
    precision mediump float;
    FLAT in vec4 ink;
    out vec4 pixel;
    void main() { pixel = ink; })";
// The red channel of the atlas says how much of a pixel the glyph covers. As `ink` is
// premultiplied, scaling all four channels by it is right. `spot` is in texels, hence the division
// by the size of the texture.
constexpr const char* GLYPH_SHADER = R"(
    precision highp float;
    uniform sampler2D atlas;
    FLAT in vec4 ink;
    in vec2 spot;
    out vec4 pixel;
    void main() { pixel = ink * texture(atlas, spot / vec2(textureSize(atlas, 0))).r; })";
// The product goes through the same blending as the shapes, so the texels count as premultiplied
// colours.
constexpr const char* TEXTURE_SHADER = R"(
    precision highp float;
    uniform sampler2D picture;
    FLAT in vec4 ink;
    in vec2 spot;
    out vec4 pixel;
    void main() { pixel = ink * texture(picture, spot / vec2(textureSize(picture, 0))); })";
// Reads the layer at the very pixel that is being drawn, so the fade target must have the same
// size and origin as the frame buffer. Scaling colour and alpha alike by ink.a fades a
// premultiplied layer.
constexpr const char* FADE_SHADER = R"(
    precision mediump float;
    uniform sampler2D aside;
    FLAT in vec4 ink;
    out vec4 pixel;
    void main() { pixel = ink.a * texelFetch(aside, ivec2(gl_FragCoord.xy), 0); })";

// Fixed locations, the same in all programs, so SetVertexAttributes needn't know which program is
// in use.
enum Attribute : GLuint { POSITION, COLOR, TEX_COORD };

// The defaults mean "not made yet". Stop relies on this to tell what there is to free, and returns
// to them by assigning a new State.
struct State {
    SDL_Window* window = nullptr;
    SDL_GLContext windowContext = nullptr;
    EGLDisplay display = EGL_NO_DISPLAY;
    EGLContext context = EGL_NO_CONTEXT;
    EGLSurface surface = EGL_NO_SURFACE;
    int width = 0, height = 0;
    GLint windowSamples = 0;  // per pixel

    GLuint shapeProgram = 0, gradientProgram = 0, glyphProgram = 0, fadeProgram = 0,
           textureProgram = 0;  // shader programs
    GLuint corners = 0, indices = 0, textCorners = 0, textIndices = 0, atlas = 0;
    std::size_t glyphCapacity = 0;  // the number of glyphs for which textIndices is long enough
    std::map<TextureRef, GLuint> textures;
    Target picture, fadeTarget;
    std::unique_ptr<SoftwareWindow> softwareWindow;  // used instead of all the above when drawing in software

    FrameList list;
    Color background;
    Device::FrameStatistics statistics;
    bool isRunning = false;
};
State device;
// Kept outside State, as Stop would reset it there, and the leak check at exit still needs it.
bool wasStarted = false;

// Returns false so that callers can report, clean up and leave in one expression. The message is a
// copy, so it doesn't depend on what SDL does to its error text during Stop.
bool Fail(const std::string& why) {
    Log::Error("can't draw: {}", why);
    Device::Stop();
    return false;
}

bool MakeContext() {
    if (device.window) {
        // A context that is already current for this window is adopted instead of making a second
        // one. Stop deletes it in either case.
        const bool hasContext = SDL_GL_GetCurrentWindow() == device.window && SDL_GL_GetCurrentContext();
        device.windowContext = hasContext ? SDL_GL_GetCurrentContext() : SDL_GL_CreateContext(device.window);
        if (!device.windowContext) return Fail(SDL_GetError());
        if (SDL_GL_SetSwapInterval(-1)) SDL_GL_SetSwapInterval(1);  // adaptive vsync, if supported
        return true;
    }
    // Offscreen: without a surface if the driver can do that, else with a tiny one in memory.
    device.display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    if (device.display == EGL_NO_DISPLAY || !eglInitialize(device.display, nullptr, nullptr)) {
        device.display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
        if (!eglInitialize(device.display, nullptr, nullptr)) return Fail("EGL can't be started");
    }
    // Asks for pbuffer support as well, so that the same configuration serves for the small
    // surface below.
    const EGLint wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE, EGL_PBUFFER_BIT,
                             EGL_NONE};
    const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
    const EGLint size[] = {EGL_WIDTH, 16, EGL_HEIGHT, 16, EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    // Must come before eglCreateContext, which makes a context for the API that is bound.
    eglBindAPI(EGL_OPENGL_ES_API);
    if (!eglChooseConfig(device.display, wanted, &config, 1, &count) || !count) return Fail("no OpenGL ES 3");
    device.context = eglCreateContext(device.display, config, EGL_NO_CONTEXT, version);
    if (device.context == EGL_NO_CONTEXT) return Fail("no OpenGL ES 3");
    if (eglMakeCurrent(device.display, EGL_NO_SURFACE, EGL_NO_SURFACE, device.context)) return true;
    // Its size is of no importance: without a window, ReadFrame draws into a target of its own.
    device.surface = eglCreatePbufferSurface(device.display, config, size);
    return eglMakeCurrent(device.display, device.surface, device.surface, device.context) ||
           Fail("EGL can't create a surface to draw on");
}

// Builds a program from the shared vertex shader and the given fragment shader; returns 0 on
// failure. Errors in compiling aren't checked separately, as they make the linking fail, which is
// logged.
GLuint MakeProgram(const char* fragmentShader, bool isFlat) {
    GLuint program = glCreateProgram();
    for (auto [kind, text] :
         {std::pair(GL_VERTEX_SHADER, VERTEX_SHADER), {GL_FRAGMENT_SHADER, fragmentShader}}) {
        GLuint shader = glCreateShader(GLenum(kind));
        // The version has to be the very first line. FLAT is defined for both shaders alike,
        // because the qualifiers of an output and its matching input must agree.
        const char* whole[] = {"#version 300 es\n", isFlat ? "#define FLAT flat\n" : "#define FLAT\n", text};
        glShaderSource(shader, 3, whole, nullptr);
        glCompileShader(shader);
        glAttachShader(program, shader);
        // This just marks the shader; it goes away together with the program that it is attached
        // to.
        glDeleteShader(shader);
    }
    // Locations take effect when the program is linked, so they are set before that.
    glBindAttribLocation(program, POSITION, "position");
    glBindAttribLocation(program, COLOR, "color");
    glBindAttribLocation(program, TEX_COORD, "texCoord");
    glLinkProgram(program);
    GLint isLinked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &isLinked);
    if (isLinked) return program;
    char why[1000] = "";
    glGetProgramInfoLog(program, sizeof(why), nullptr, why);
    Log::Error("can't link a shader program: {}", why);
    glDeleteProgram(program);
    return 0;
}

// Sends the rows from `first` up to `end` (exclusive) in full width. With one byte per pixel, rows
// 10 to 14 are 4 * SIDE bytes that start at 10 * SIDE.
void UploadAtlasRows(int first, int end) {
    glBindTexture(GL_TEXTURE_2D, device.atlas);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, first, GlyphAtlas::SIDE, end - first, GL_RED, GL_UNSIGNED_BYTE,
                    GlyphAtlas::Pixels().data() + std::size_t(first) * GlyphAtlas::SIDE);
}

bool MakeGlObjects() {
    device.shapeProgram = MakeProgram(SHAPE_SHADER, true);
    // The same shader as for plain shapes, but its colours are interpolated between the corners.
    // The program for textures is left out here; UploadTextures makes it when the first texture
    // turns up.
    device.gradientProgram = MakeProgram(SHAPE_SHADER, false);
    device.glyphProgram = MakeProgram(GLYPH_SHADER, true);
    device.fadeProgram = MakeProgram(FADE_SHADER, true);
    if (!device.shapeProgram || !device.gradientProgram || !device.glyphProgram || !device.fadeProgram)
        return Fail("the graphics driver can't compile the shaders");
    // GL_SAMPLES describes the bound frame buffer, so the window's must be bound to ask for its
    // number.
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    if (device.window) glGetIntegerv(GL_SAMPLES, &device.windowSamples);
    GLuint* buffers[] = {&device.corners, &device.indices, &device.textCorners, &device.textIndices};
    for (GLuint* buffer : buffers) glGenBuffers(1, buffer);
    glGenTextures(1, &device.atlas);
    glBindTexture(GL_TEXTURE_2D, device.atlas);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_R8, GlyphAtlas::SIDE, GlyphAtlas::SIDE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    // Rows of the atlas follow each other without padding, while OpenGL expects them at multiples
    // of 4 bytes by default.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    UploadAtlasRows(0, GlyphAtlas::SIDE);  // the atlas may already have glyphs from an earlier device
    return true;
}

void UploadAtlas() {
    int first = 0, end = 0;
    if (GlyphAtlas::TakeChangedRows(first, end)) UploadAtlasRows(first, end);
}

// Uploads textures that are drawn for the first time, and deletes those that only the device still holds.
void UploadTextures() {
    std::erase_if(device.textures, [](const auto& sent) {
        // The key in the map is one reference. The list of the frame holds others, so a texture
        // that is about to be drawn stays.
        if (sent.first.use_count() > 1) return false;
        glDeleteTextures(1, &sent.second);
        return true;
    });
    for (const TextureRef& texture : device.list.Textures()) {
        // A new entry starts as 0, which is no valid texture name. Pixels are sent just once, so
        // they must not change after the first frame that shows them.
        GLuint& sent = device.textures[texture];
        if (sent) continue;
        if (!device.textureProgram) device.textureProgram = MakeProgram(TEXTURE_SHADER, false);
        glGenTextures(1, &sent);
        glBindTexture(GL_TEXTURE_2D, sent);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, texture->width, texture->height, 0, GL_RGBA,
                     GL_UNSIGNED_BYTE, texture->pixels.data());
        // There are no mipmaps, and the default filter for shrinking would need them: the texture
        // would count as incomplete and appear black.
        for (GLenum size : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
            glTexParameteri(GL_TEXTURE_2D, size, GL_LINEAR);
        for (GLenum way : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
            glTexParameteri(GL_TEXTURE_2D, way, GL_CLAMP_TO_EDGE);
    }
}

// Makes textIndices long enough: two triangles for the four vertices of each glyph.
void MakeTextIndices(std::size_t glyphs) {
    if (glyphs <= device.glyphCapacity) return;
    // Twice the need, so that slowly growing text doesn't rebuild the buffer each time: 100 glyphs
    // make room for 200, which is 1200 indices. The old contents needn't be kept, as the pattern
    // is the same for any text.
    device.glyphCapacity = glyphs * 2;
    std::vector<std::uint32_t> indices;
    for (std::uint32_t at = 0; at < 4 * device.glyphCapacity; at += 4)
        indices.insert(indices.end(), {at, at + 1, at + 2, at, at + 2, at + 3});
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, device.textIndices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
}

template <class T>
void Upload(GLenum target, GLuint buffer, std::span<const T> data) {
    glBindBuffer(target, buffer);
    // Replaces the whole storage instead of writing into it, so that the driver needn't wait for a
    // frame that still reads the old one.
    glBufferData(target, GLsizeiptr(data.size_bytes()), data.data(), GL_STREAM_DRAW);
}

template <class Corner>
void SetVertexAttributes(GLuint buffer) {
    // glVertexAttribPointer remembers the buffer that is bound when it is called, so this has to
    // come first. Its last argument is a byte offset in the guise of a pointer.
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    auto at = [](std::size_t offset) { return reinterpret_cast<const void*>(offset); };
    glEnableVertexAttribArray(POSITION);
    glEnableVertexAttribArray(COLOR);
    glVertexAttribPointer(POSITION, 2, GL_FLOAT, false, sizeof(Corner), at(offsetof(Corner, position)));
    // Normalized: the bytes 0 to 255 reach the shader as 0 to 1.
    glVertexAttribPointer(COLOR, 4, GL_UNSIGNED_BYTE, true, sizeof(Corner), at(offsetof(Corner, color)));
    if constexpr (requires(Corner c) { c.texture; }) {
        glEnableVertexAttribArray(TEX_COORD);
        glVertexAttribPointer(TEX_COORD, 2, GL_FLOAT, false, sizeof(Corner), at(offsetof(Corner, texture)));
    } else {
        // An array left enabled by a text batch would still read from the text buffer, which may
        // be shorter than the vertices drawn now.
        glDisableVertexAttribArray(TEX_COORD);
    }
}

struct {  // not in State: kept when the device restarts
    Color cloth{0, 0, 0, 1}, fold{0, 0, 0, 1}, hem{0, 0, 0, 1};
} letterboxColors;

void Clear(const Rect& area, Color color) {
    // Rounds outwards to whole pixels: from 10.4 to 20.2 clears pixels 10 to 20. Needs the scissor
    // test, since glClear takes no notice of the viewport.
    const glm::ivec2 low(glm::floor(area.min)), size(glm::ceil(area.max) - glm::floor(area.min));
    glScissor(low.x, low.y, size.x, size.y);
    glClearColor(color.r, color.g, color.b, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

// Draws the letterbox as a curtain with folds: calls fill(area, colour) for each rectangle of it.
template <class F>
void DrawLetterbox(const Rect& picture, F&& fill) {
    constexpr float FOLDS = 36, HEM = 0.008f;  // number of folds; hem width as a fraction of the image height
    const Vector2 window(device.width, device.height), hem(std::ceil(HEM * picture.Size().y));
    // The picture fills the window, so there is no letterbox.
    if (picture.min.x <= 0 && picture.min.y <= 0) return;
    const float width = window.x / FOLDS;
    // The order matters, as each layer covers part of the one before. In a window 1800 pixels
    // wide, folds are 50 apart and 20 wide. The hem is filled as a whole rectangle, whose middle
    // the picture covers later.
    fill(Rect{Vector2(0), window}, letterboxColors.cloth);
    for (float x = 0; x < window.x; x += width)
        fill(Rect{{x, 0}, {x + width * 0.4f, window.y}}, letterboxColors.fold);
    fill(Rect{picture.min - hem, picture.max + hem}, letterboxColors.hem);
}

void DrawBatch(const FrameList::Batch& batch, Vector2 screen) {
    using Batch = FrameList::Batch;
    const bool isText = batch.kind == Batch::Text;
    // The texture is tested first, because a batch with a texture is also of the kind Text and
    // would otherwise be drawn as glyphs.
    const GLuint program = batch.texture >= 0                    ? device.textureProgram
                           : isText                              ? device.glyphProgram
                           : batch.kind == Batch::FadedLayer     ? device.fadeProgram
                           : batch.kind == Batch::GradientShapes ? device.gradientProgram
                                                                 : device.shapeProgram;
    glUseProgram(program);
    glUniform2f(glGetUniformLocation(program, "screen"), screen.x, screen.y);
    (batch.kind == Batch::OpaqueShapes ? glDisable : glEnable)(GL_BLEND);
    if (isText) {
        const GLuint texture = batch.texture < 0
                                   ? device.atlas
                                   : device.textures[device.list.Textures()[std::size_t(batch.texture)]];
        glBindTexture(GL_TEXTURE_2D, texture);
        SetVertexAttributes<DrawList::GlyphVertex>(device.textCorners);
    } else {
        SetVertexAttributes<ArtVertex>(device.corners);
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, isText ? device.textIndices : device.indices);
    // Text batches count vertices, others count indices. Four vertices of a glyph have six
    // indices, so first 8 and count 12 become index 12 and 18 indices: three glyphs, from the
    // third on.
    std::size_t first = isText ? batch.first / 4 * 6 : batch.first;
    std::size_t count = isText ? batch.count / 4 * 6 : batch.count;
    glDrawElements(GL_TRIANGLES, GLsizei(count), GL_UNSIGNED_INT, reinterpret_cast<const void*>(first * 4));
}

// Draws the gathered frame with OpenGL.
void Draw(GLuint frameBuffer, int samples) {
    const FrameList& list = device.list;
    const Vector2 screen = list.ScreenSize();
    const Rect picture = Host::ViewportArea({device.width, device.height});
    const Vector2 corner = glm::floor(picture.min), pixels = picture.Size();
    auto show = [&](const Rect& area) {  // sets the scissor box, from virtual pixels
        // Truncates the lower corner and rounds the upper one up, so that pixels touched in part
        // are included. An area turned inside out gets size 0, as OpenGL rejects negative sizes.
        glm::ivec2 low(corner + area.min / screen * pixels),
            high(glm::ceil(corner + area.max / screen * pixels));
        glScissor(low.x, low.y, std::max(0, high.x - low.x), std::max(0, high.y - low.y));
    };
    const Rect whole{Vector2(0), screen};
    glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
    glViewport(int(corner.x), int(corner.y), int(pixels.x), int(pixels.y));
    // The whole frame buffer is to be cleared here, not just the last scissor box.
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glEnable(GL_SCISSOR_TEST);
    DrawLetterbox(picture, Clear);
    show(whole);
    glClearColor(device.background.r, device.background.g, device.background.b, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    // For premultiplied colours, which the vertex shader puts out.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);

    // Large opaque areas are drawn first, front to back: the depth test then skips the pixels that they hide.
    using Batch = FrameList::Batch;
    const std::vector<Batch>& batches = list.Batches();
    auto isFirst = [](const Batch& batch) { return batch.kind == Batch::OpaqueShapes && !batch.isInFade; };
    auto draw = [&](const Batch& batch) {
        show(batch.clip.IsNothing() ? whole : batch.clip);
        // The layer is complete at this point. It is resolved into a plain texture first, and then
        // drawing returns to the frame buffer, with that texture bound for DrawBatch.
        if (batch.kind == Batch::FadedLayer) {
            device.fadeTarget.Resolve();
            glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
            glBindTexture(GL_TEXTURE_2D, device.fadeTarget.pixels);
        }
        // The position in the list becomes the depth, so `batch` has to be a reference into the
        // vector. Three batches get 0.75, 0.5 and 0.25: later ones are nearer, and all are nearer
        // than the cleared 1.
        const float depth = 1 - float(&batch - batches.data() + 1) / float(batches.size() + 1);
        glDepthRangef(depth, depth);
        DrawBatch(batch, screen);
    };
    glEnable(GL_DEPTH_TEST);
    // Triangles of one batch share a depth, so later ones must pass at an equal depth to cover
    // earlier ones.
    glDepthFunc(GL_LEQUAL);
    for (auto batch = batches.rbegin(); batch != batches.rend(); ++batch)
        if (isFirst(*batch)) draw(*batch);
    // The other batches follow from back to front. They are still hidden by opaque shapes above
    // them, but must not hide anything themselves, as they may be transparent.
    glDepthMask(false);

    bool isInFade = false;
    for (const Batch& batch : batches) {
        if (isFirst(batch)) continue;
        // The first batch of a fade: what follows is gathered in a transparent layer, until its
        // FadedLayer batch puts it on the picture.
        if (batch.isInFade && !isInFade) {
            if (!device.fadeTarget.Make(device.width, device.height, samples)) continue;
            glBindFramebuffer(GL_FRAMEBUFFER, device.fadeTarget.drawFramebuffer);
            glDisable(GL_SCISSOR_TEST);
            glClearColor(0, 0, 0, 0);
            glClear(GL_COLOR_BUFFER_BIT);
            glEnable(GL_SCISSOR_TEST);
        }
        isInFade = batch.isInFade;
        draw(batch);
    }
    // The next glClear would leave the depth buffer as it is if writing stayed off.
    glDepthMask(true);
}

void Gather() {
    GlyphAtlas::MakeRoom();
    const Vector2 screen = Host::ScreenSize();
    // The scale is in real pixels per virtual one: a picture 1080 pixels high for a screen of 360
    // gives 3.
    device.list.Begin(screen, Host::ViewportArea({device.width, device.height}).Size().y / screen.y);
    Ref<Camera> camera = Camera::Main();
    device.background = camera ? camera->background : Color{0, 0, 0, 1};
    RenderScene::Draw(device.list, screen);
    // Drawn in this order, so later ones lie on top. The view and the clip are reset after each,
    // also if it ended with an exception, so that they don't affect the next.
    for (void (*draw)(DrawList&) : {Ui::Draw, DebugGui::Draw, Overlay::Draw}) {
        TryRun("drawing the user interface", [&] { draw(device.list); });
        device.list.View(Matrix4(1));
        device.list.Clip(Rect::Nothing());
    }
    device.list.Finish();
}

// Needs a finished list. Everything is sent before Draw, which then just refers to ranges in these
// buffers.
void UploadFrame() {
    UploadAtlas();
    UploadTextures();
    MakeTextIndices(device.list.TextCorners().size() / 4);
    Upload(GL_ARRAY_BUFFER, device.corners, device.list.Corners());
    Upload(GL_ELEMENT_ARRAY_BUFFER, device.indices, device.list.Indices());
    Upload(GL_ARRAY_BUFFER, device.textCorners, std::span(device.list.TextCorners()));
}

// Drivers finish a shader program when something is first drawn with it, which players would notice as a
// pause. So the common kinds of batch are drawn once before the first frame, both into the window and into
// the render target for fades.
void WarmUpShaders() {
    const Vector2 screen = Host::ScreenSize();
    const std::uint32_t solid = PackColor({1, 1, 1, 1}), thin = PackColor({1, 1, 1, 0.5f});
    const std::uint32_t triangle[] = {0, 1, 2};
    // All corners are at the same point, so this glyph covers no pixels but still sets its program
    // to work.
    const DrawList::GlyphVertex glyph[4] = {};
    FrameList& list = device.list;
    list.Begin(screen, 1);
    for (bool isFading : {false, true}) {
        if (isFading) list.BeginFade(0.5f);
        // Opaque, half-transparent and mixed colours, as these differ in blending and in how the
        // colour reaches the pixels.
        for (auto [low, high] : {std::pair(solid, solid), {thin, thin}, {solid, thin}}) {
            const ArtVertex corners[] = {{{0, 0}, low}, {{screen.x, 0}, low}, {{0, screen.y}, high}};
            list.Triangles(corners, triangle, Matrix4(1), {});
        }
        list.Glyphs(glyph, Matrix4(1), {}, {});
        if (isFading) list.EndFade();
    }
    list.Finish();
    UploadFrame();
    // There is no swap after this, so the triangles aren't seen; the first real frame clears them.
    Draw(0, device.windowSamples);
}

// `scale`: pixels of the painter per pixel of the window.
void DrawLetterbox(SoftwareRenderer& painter, float scale) {
    DrawLetterbox(Host::ViewportArea({device.width, device.height}), [&](const Rect& area, Color color) {
        painter.Fill({area.min * scale, area.max * scale}, color);
    });
}

void MakeSoftwareWindow() {
    // The size of a painter is fixed, so a new one is made for a new size. The letterbox is
    // painted just here and not for each frame, which is why a change of its colours also leads
    // here.
    device.softwareWindow = std::make_unique<SoftwareWindow>(device.window, device.width, device.height);
    DrawLetterbox(device.softwareWindow->painter, 1);
}

// Draws the last frame with antialiasing, which would be too slow for each frame in a window: at twice the
// width and height, then scaled down.
Device::Pixels PaintAntialiased() {
    SoftwareRenderer painter(2 * device.width, 2 * device.height);
    DrawLetterbox(painter, 2);
    const Rect picture = Host::ViewportArea({device.width, device.height});
    painter.Paint(device.list, {picture.min * 2.f, picture.max * 2.f}, device.background);
    Device::Pixels smooth{device.width, device.height, {}};
    for (int y = device.height - 1; y >= 0; --y)  // Device::Pixels has its rows from bottom to top
        for (int x = 0; x < device.width; ++x) {
            const std::uint32_t* above = &painter.Pixels()[std::size_t(2 * y * painter.Stride() + 2 * x)];
            const std::uint32_t* below = above + painter.Stride();
            // The painter's pixels have red in bits 16 to 23 and blue in the lowest; this order
            // puts out red, green, blue, alpha.
            for (int shift : {16, 8, 0, 24}) {
                // Starting at 2 rounds to the nearest: 10, 11, 11, 11 add up to 45 and give 11.
                // Four times 255 gives 1022 / 4, which still fits as 255.
                std::uint32_t sum = 2;
                for (std::uint32_t pixel : {above[0], above[1], below[0], below[1]})
                    sum += pixel >> shift & 255;
                smooth.colors.push_back(std::uint8_t(sum / 4));
            }
        }
    return smooth;
}

}  // namespace

bool Device::Start(int width, int height, bool offscreen, void* window) {
    // Allows a restart, for instance with another window, without leaking the old context.
    Stop();
    wasStarted = true;
    device.width = width;
    device.height = height;
    device.window = offscreen ? nullptr : static_cast<SDL_Window*>(window);
    if (device.window && !(SDL_GetWindowFlags(device.window) & SDL_WINDOW_OPENGL)) {
        MakeSoftwareWindow();
        // Showing the still empty picture at once tells whether SDL can draw to this window at
        // all.
        device.isRunning = device.softwareWindow->Show() || Fail(SDL_GetError());
    } else {
        // The second step needs the context of the first. The one that fails has already logged
        // the reason and reset the device.
        device.isRunning = MakeContext() && MakeGlObjects();
        if (device.isRunning && device.window) WarmUpShaders();
    }
    return device.isRunning;
}

std::string Device::GraphicsName() {
    if (device.softwareWindow) return "none";
    const GLubyte* name = device.isRunning ? glGetString(GL_RENDERER) : nullptr;
    return name ? reinterpret_cast<const char*>(name) : "";
}

// OpenGL needs no more than the new numbers: Draw computes its viewport for each frame, and the
// render targets are requested with the current size at each use.
void Device::Resize(int width, int height) {
    device.width = width;
    device.height = height;
    if (device.softwareWindow) MakeSoftwareWindow();
}

void Device::DrawFrame() {
    if (!device.isRunning) return;
    auto start = std::chrono::steady_clock::now();
    Gather();
    // Covers the gathering alone, not the painting or the upload.
    device.statistics.cpuSeconds =
        std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    device.statistics.drawCalls = int(device.list.Batches().size());
    // Shapes have three indices per triangle, glyphs four corners for two triangles: 300 indices
    // and 40 corners make 100 + 20.
    device.statistics.triangles =
        int(device.list.Indices().size() / 3 + device.list.TextCorners().size() / 2);

    if (device.softwareWindow) {
        device.softwareWindow->painter.Paint(device.list, Host::ViewportArea({device.width, device.height}),
                                             device.background);
        device.softwareWindow->Show();
        return;
    }
    UploadFrame();
    // Offscreen there is nothing to show, but the uploaded frame is ready for ReadFrame.
    if (!device.window) return;
    Draw(0, device.windowSamples);
    SDL_GL_SwapWindow(device.window);
}

// Draws the last gathered frame again, so DrawFrame has to come first. The result has no colours
// if there is no device or no target can be made.
Device::Pixels Device::ReadFrame() {
    if (device.softwareWindow) return PaintAntialiased();
    if (!device.isRunning || !device.picture.Make(device.width, device.height, SAMPLES, true)) return {};
    Draw(device.picture.drawFramebuffer, SAMPLES);
    Pixels pixels{device.width, device.height, device.picture.Read()};
    // Makes the image opaque, whatever alpha the blending has left in it.
    for (std::size_t i = 3; i < pixels.colors.size(); i += 4) pixels.colors[i] = 255;
    return pixels;
}

bool Device::SavePng(const Pixels& pixels, const std::string& file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(pixels.width);
    image.height = png_uint_32(pixels.height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    // The negative stride tells libpng that the bottom row comes first in memory, as it does in
    // Pixels. libpng returns 0 on failure and puts the reason in image.message.
    if (png_image_write_to_file(&image, file.c_str(), 0, pixels.colors.data(), -pixels.width * 4, nullptr))
        return true;
    Log::Error("{} can't be written: {}", file, image.message);
    return false;
}

bool Device::SaveScreenshot(const std::string& file) {
    const Pixels pixels = ReadFrame();
    return !pixels.colors.empty() && SavePng(pixels, file);
}

void Device::SetLetterboxColors(Color cloth, Color fold, Color hem) {
    letterboxColors.cloth = cloth;
    letterboxColors.fold = fold;
    letterboxColors.hem = hem;
    // OpenGL draws the letterbox anew in each frame, so there the colours apply without further
    // work.
    if (device.softwareWindow) MakeSoftwareWindow();
}

// Can be called at any time, also without a device or after a start that failed halfway. Render
// targets are freed while their context still exists; buffers, textures and programs go with the
// context.
void Device::Stop() {
    if (device.windowContext || device.context != EGL_NO_CONTEXT) {
        device.picture.Free();
        device.fadeTarget.Free();
    }
    if (device.windowContext) SDL_GL_DeleteContext(device.windowContext);
    if (device.display != EGL_NO_DISPLAY) {
        // A context that is still current would merely be marked for deletion, so it is released
        // first.
        eglMakeCurrent(device.display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        if (device.context != EGL_NO_CONTEXT) eglDestroyContext(device.display, device.context);
        eglTerminate(device.display);
    }
    device = State();
}

const Device::FrameStatistics& Device::LastFrameStatistics() {
    // Refers to the device itself: the numbers change with the next DrawFrame and return to their
    // defaults on Stop.
    return device.statistics;
}

// For sanitizer builds: ignores mismatched deallocations, and also leaks if a device was started, as graphics
// drivers cause them.
#if __has_feature(address_sanitizer)
extern "C" const char* __asan_default_options();
extern "C" int __lsan_is_turned_off();
// The sanitizer's runtime looks for this function by its name, hence the C linkage.
const char* __asan_default_options() {
    return "alloc_dealloc_mismatch=0";
}
// Called by the leak checker at exit; a result other than 0 turns its check off.
int __lsan_is_turned_off() {
    return wasStarted;
}
#endif
