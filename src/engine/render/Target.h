/*
 * Owns the OpenGL objects for drawing with several samples per pixel and for turning the result
 * into an ordinary texture. Make creates them, and does nothing if the size and sample count are
 * unchanged; then the caller draws into drawFramebuffer, and Resolve or Read fetches the image. A
 * drawFramebuffer of 0 means that nothing is allocated. The methods change the framebuffer
 * bindings and don't restore them, and there is no destructor, so Free has to be called while the
 * context still exists.
 */
#pragma once
// A render target with multisampling, and the texture into which it is resolved.

#include <GLES3/gl3.h>

#include <cstdint>
#include <vector>

struct Target {
    // `drawFramebuffer` has the renderbuffers `sampleBuffer` and `depth`. `resolveFramebuffer` has the
    // texture `pixels`.
    GLuint drawFramebuffer = 0, sampleBuffer = 0, depth = 0, resolveFramebuffer = 0, pixels = 0;
    int width = 0, height = 0, sampleCount = 0;

    bool Make(int newWidth, int newHeight, int newSampleCount, bool hasDepth = false) {
        if (drawFramebuffer && width == newWidth && height == newHeight && sampleCount == newSampleCount)
            return true;
        Free();
        width = newWidth;
        height = newHeight;
        sampleCount = newSampleCount;
        GLuint frames[2];
        glGenFramebuffers(2, frames);
        drawFramebuffer = frames[0];
        resolveFramebuffer = frames[1];

        glGenRenderbuffers(1, &sampleBuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, sampleBuffer);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, sampleCount, GL_RGBA8, width, height);
        glBindFramebuffer(GL_FRAMEBUFFER, drawFramebuffer);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, sampleBuffer);
        if (hasDepth) {
            glGenRenderbuffers(1, &depth);
            glBindRenderbuffer(GL_RENDERBUFFER, depth);
            glRenderbufferStorageMultisample(GL_RENDERBUFFER, sampleCount, GL_DEPTH_COMPONENT16, width,
                                             height);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth);
        }
        // The status belongs to the framebuffer bound now, so it is kept until the second one is
        // checked.
        const bool isDrawnComplete = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;

        glGenTextures(1, &pixels);
        glBindTexture(GL_TEXTURE_2D, pixels);
        // This storage can't be resized, so a new size needs new objects.
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
        glBindFramebuffer(GL_FRAMEBUFFER, resolveFramebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, pixels, 0);
        if (isDrawnComplete && glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE)
            return true;
        // Also resets drawFramebuffer, so the next call tries again instead of returning early.
        Free();
        return false;
    }
    void Free() {
        if (!drawFramebuffer) return;
        GLuint frames[2] = {drawFramebuffer, resolveFramebuffer}, buffers[2] = {sampleBuffer, depth};
        glDeleteFramebuffers(2, frames);
        glDeleteRenderbuffers(2, buffers);
        glDeleteTextures(1, &pixels);
        drawFramebuffer = 0;
    }
    // Copies the antialiased image to the texture, but only inside the scissor box.
    void Resolve() {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, drawFramebuffer);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, resolveFramebuffer);
        // Resolving samples requires equal rectangles and matching formats on both sides.
        glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
    std::vector<std::uint8_t> Read() {  // RGBA, from the bottom up
        // A scissor box would leave old pixels outside it. The test stays off afterwards.
        glDisable(GL_SCISSOR_TEST);
        Resolve();
        // Resolve leaves the multisampled framebuffer bound for reading, and glReadPixels can't
        // read from that.
        glBindFramebuffer(GL_READ_FRAMEBUFFER, resolveFramebuffer);
        std::vector<std::uint8_t> bytes(std::size_t(width) * std::size_t(height) * 4);
        glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, bytes.data());
        return bytes;
    }
};
