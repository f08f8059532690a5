/*
 * Pipes raw RGBA pictures into an ffmpeg process that encodes them. The constructor starts the
 * process, Add writes one picture after another, and Close waits for the end. A failure at any of
 * these writes or at the end stays in `hasSucceeded`.
 */
#include "engine/render/Video.h"

#include <cstdlib>
#include <stdexcept>
#include <utility>

#include "engine/core/Text.h"

// Quotes a text for the shell.
static std::string Quoted(const std::string& text) {
    // A quote can't be escaped within single quotes, so it closes them, adds \' and opens them
    // again: it's becomes 'it'\''s'.
    std::string quoted = "'";
    for (char letter : text) quoted += letter == '\'' ? std::string("'\\''") : std::string(1, letter);
    return quoted + "'";
}

Video::Video(const std::string& file, int width, int height) {
    if (std::system("command -v ffmpeg >/dev/null"))
        throw std::runtime_error("ffmpeg is missing: install it to save videos");
    // The raw stream has no header, so the pictures must have exactly this width and height.
    // "file:" keeps ffmpeg from taking the name for an option or another protocol.
    pipe = popen(Format("ffmpeg -loglevel error -y -f rawvideo -pix_fmt rgba -s {}x{} -r 30 -i - -vf vflip "
                        "-preset veryfast -pix_fmt yuv420p {}",
                        width, height, Quoted("file:" + file))
                     .c_str(),
                 "w");
    if (!pipe) throw std::runtime_error("ffmpeg can't be started");
}

// Needs the open pipe, so it must not follow Close.
void Video::Add(const Device::Pixels& picture) {
    hasSucceeded &=
        std::fwrite(picture.colors.data(), 1, picture.colors.size(), pipe) == picture.colors.size();
}

bool Video::Close() {
    // The exchange empties `pipe`, so the destructor can call Close again after an explicit call.
    if (pipe) hasSucceeded &= pclose(std::exchange(pipe, nullptr)) == 0;
    return hasSucceeded;
}
