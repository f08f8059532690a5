/*
 * Turns bytes into Base64 text and back directly on a stream, four characters for three bytes. The
 * writer collects bits in a buffer and puts out a group once it has three bytes, or a padded one
 * when flushed early. The reader decodes a group at a time and hands out its bytes one by one.
 * Base64Stream holds one of the two, chosen by its mode, and throws when asked for the other.
 */
#include "dormant/Base64.h"

#include <array>
#include <stdexcept>
#include <utility>

#include "engine/core/Log.h"

// Lies outside 0 to 63, the values of six bits, so it can't be mistaken for a decoded character.
static constexpr std::uint8_t INVALID = 66;

static constexpr std::array<std::uint8_t, 256> DECODE_LOOKUP = [] {
    std::array<std::uint8_t, 256> values;
    values.fill(INVALID);
    for (std::uint8_t i = 0; i < Base64CharSet::MaxSize; ++i)
        values[std::size_t(Base64CharSet::EncodeLookup[i])] = i;
    return values;
}();

// -------------------------------------------------------------------------------------------------- writing

Base64Writer::~Base64Writer() {
    // Flush can throw, and an exception that leaves a destructor ends the program.
    TryRun("finishing a Base64 text", [this] { Dispose(); });
}

void Base64Writer::Write(std::uint8_t byte) {
    isFlushed = false;
    // Bytes fill 24 bits from the top, with shifts of 16, 8 and 0.
    buffer |= std::uint32_t(byte) << (16 - 8 * bufferIndex);
    if (++bufferIndex == 3) Flush();
}

void Base64Writer::Write(std::span<const std::uint8_t> bytes) {
    for (std::uint8_t byte : bytes) Write(byte);
}

void Base64Writer::Flush() {
    if (isFlushed) return;
    const bool isWhole = bufferIndex == 3;
    // Only a padded group is overwritten later, so only that one needs a stream that can seek.
    const std::ostream::pos_type place = isWhole ? std::ostream::pos_type() : baseStream.tellp();
    char quartet[4];
    // A single byte 77 is 0x4D0000 in the buffer: its first two groups of six bits are 19 and 16,
    // and two pad characters follow.
    for (int i = 0; i < 4; ++i)
        quartet[i] = i <= bufferIndex ? Base64CharSet::EncodeLookup[buffer >> (18 - 6 * i) & 63]
                                      : Base64CharSet::PadCharacter;
    baseStream.write(quartet, 4);
    // After a partial group the buffer and index are kept, so that later bytes complete the same
    // group.
    if (isWhole)
        buffer = std::uint32_t(bufferIndex = 0);
    else
        baseStream.seekp(place);  // the next bytes overwrite the padded group
    if (!baseStream) throw std::runtime_error("the stream can't be written to");
    isFlushed = true;
}

void Base64Writer::Dispose() {
    // Marked before the flush, so a failed attempt isn't repeated by the destructor.
    if (std::exchange(isDisposed, true)) return;
    Flush();
    if (owned) owned->flush();
}

// -------------------------------------------------------------------------------------------------- reading

int Base64Reader::ReadByte() {
    // The unread bits are the lowest bufferLength ones. A full group gives 24, read with shifts of
    // 16, 8 and 0.
    if (bufferLength < 8 && !ReadQuartet()) return -1;
    bufferLength -= 8;
    return int(buffer >> bufferLength & 255);
}

// Reads a group of four characters, which holds one to three bytes; ignores bits left over by padding.
// Returns false at the end of the stream.
bool Base64Reader::ReadQuartet() {
    for (int i = 0; i < 4; ++i) {
        const int letter = baseStream.get();
        if (letter == std::istream::traits_type::eof()) {
            // The text may end only between groups.
            if (i == 0) return false;
            throw std::runtime_error("Unexpected end of stream.");
        }
        if (letter == Base64CharSet::PadCharacter) {
            isPadded = true;
            continue;
        }
        // Past the check for the end, get() gives 0 to 255, which fits the table. It skips no
        // white space, so line breaks are looked up like other characters.
        const std::uint8_t value = DECODE_LOOKUP[std::size_t(letter)];
        if (value == INVALID || isPadded) throw std::runtime_error("Non-valid character in base64");
        buffer = buffer << 6 | value;
        bufferLength += 6;
    }
    // Two pad characters leave 12 bits, enough for one byte; three leave only 6.
    if (bufferLength < 8) throw std::runtime_error("Non-valid character in base64");  // too much padding
    return true;
}

int Base64Reader::Read(std::span<std::uint8_t> bytes) {
    int count = 0;
    for (std::uint8_t& byte : bytes) {
        const int read = ReadByte();
        // A count below the size of the span means that the text has ended; malformed text throws
        // instead.
        if (read < 0) break;
        byte = std::uint8_t(read);
        ++count;
    }
    return count;
}

// --------------------------------------------------------------------------------------------------- stream

Base64Stream::Base64Stream(std::iostream& baseStream, Base64StreamMode mode) {
    if (mode == Base64StreamMode::Encode)
        writer.emplace(baseStream);
    else
        reader.emplace(baseStream);
}

void Base64Stream::Flush() {
    // Writer() throws when decoding, so the next line can rely on a writer being there.
    Writer().Flush();
    writer->BaseStream().flush();
}

Base64Reader& Base64Stream::Reader() {
    return reader ? *reader : throw std::logic_error("Base64Stream");
}

Base64Writer& Base64Stream::Writer() {
    return writer ? *writer : throw std::logic_error("Base64Stream");
}
