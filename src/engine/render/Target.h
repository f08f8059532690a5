#pragma once
// A render target with multisampling, and the texture into which it is resolved.

#include <GLES3/gl3.h>

#include <cstdint>
#include <vector>

struct Target {
    // The framebuffer `drawn` has the renderbuffers `samples` and `depth`; the framebuffer `resolved` has the
    // texture `pixels`.
    GLuint drawn = 0, samples = 0, depth = 0, resolved = 0, pixels = 0;
    int width = 0, height = 0, fineness = 0;

    bool Make(int newWidth, int newHeight, int samplesAPixel, bool hasDepth = false) {
        if (drawn && width == newWidth && height == newHeight && fineness == samplesAPixel) return true;
        Free();
        width = newWidth;
        height = newHeight;
        fineness = samplesAPixel;
        GLuint frames[2];
        glGenFramebuffers(2, frames);
        drawn = frames[0];
        resolved = frames[1];

        glGenRenderbuffers(1, &samples);
        glBindRenderbuffer(GL_RENDERBUFFER, samples);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, fineness, GL_RGBA8, width, height);
        glBindFramebuffer(GL_FRAMEBUFFER, drawn);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, samples);
        if (hasDepth) {
            glGenRenderbuffers(1, &depth);
            glBindRenderbuffer(GL_RENDERBUFFER, depth);
            glRenderbufferStorageMultisample(GL_RENDERBUFFER, fineness, GL_DEPTH_COMPONENT16, width, height);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth);
        }
        const bool isDrawnComplete = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;

        glGenTextures(1, &pixels);
        glBindTexture(GL_TEXTURE_2D, pixels);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
        glBindFramebuffer(GL_FRAMEBUFFER, resolved);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, pixels, 0);
        if (isDrawnComplete && glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE)
            return true;
        Free();
        return false;
    }
    void Free() {
        if (!drawn) return;
        GLuint frames[2] = {drawn, resolved}, buffers[2] = {samples, depth};
        glDeleteFramebuffers(2, frames);
        glDeleteRenderbuffers(2, buffers);
        glDeleteTextures(1, &pixels);
        drawn = 0;
    }
    // Copies the antialiased image to the texture, but only inside the scissor box.
    void Resolve() {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, drawn);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, resolved);
        glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
    std::vector<std::uint8_t> Read() {  // RGBA, from the bottom up
        glDisable(GL_SCISSOR_TEST);
        Resolve();
        glBindFramebuffer(GL_READ_FRAMEBUFFER, resolved);
        std::vector<std::uint8_t> bytes(std::size_t(width) * std::size_t(height) * 4);
        glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, bytes.data());
        return bytes;
    }
};
