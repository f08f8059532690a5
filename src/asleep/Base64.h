#pragma once
// Base64 (the common alphabet, padded, without line breaks), a byte at a time on top of another stream.

#include <istream>
#include <memory>
#include <optional>
#include <ostream>
#include <span>

namespace Base64CharSet {
inline constexpr int MaxSize = 64;
inline constexpr char PadCharacter = '=';
inline constexpr std::string_view EncodeLookup =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
}  // namespace Base64CharSet

// Turns bytes into text. Every third byte writes four letters. A flush in between writes padded ones, which
// the next bytes write over: for that the stream must know and change its place.
class Base64Writer {
public:
    explicit Base64Writer(std::ostream& baseStream) : baseStream(baseStream) {}
    explicit Base64Writer(std::unique_ptr<std::ostream> stream)
        : owned(std::move(stream)), baseStream(*owned) {}
    ~Base64Writer();  // disposes; an error is logged
    Base64Writer(const Base64Writer&) = delete;

    void Write(std::uint8_t byte);
    void Write(std::span<const std::uint8_t> bytes);
    void Flush();
    void Dispose();  // flushes, and closes a stream that was handed over
    std::ostream& BaseStream() const { return baseStream; }
    bool AutoDisposeBaseStream() const { return bool(owned); }

private:
    std::unique_ptr<std::ostream> owned;
    std::ostream& baseStream;
    std::uint32_t buffer = 0;  // the group that is being built, the first byte on top of 24 bits
    int bufferIndex = 0;       // bytes in it
    bool isFlushed = true, isDisposed = false;
};

// Turns text back into bytes. Letters of no Base64 text, and a text that breaks off, raise an error.
class Base64Reader {
public:
    explicit Base64Reader(std::istream& baseStream) : baseStream(baseStream) {}
    explicit Base64Reader(std::unique_ptr<std::istream> stream)
        : owned(std::move(stream)), baseStream(*owned) {}

    int ReadByte();                           // -1 at the end
    int Read(std::span<std::uint8_t> bytes);  // how many there were
    std::istream& BaseStream() const { return baseStream; }
    bool AutoDisposeBaseStream() const { return bool(owned); }

private:
    bool ReadQuartet();
    std::unique_ptr<std::istream> owned;
    std::istream& baseStream;
    std::uint32_t buffer = 0;
    int bufferLength = 0;  // bits at its bottom that were not yet returned
    bool isPadded = false;
};

enum class Base64StreamMode { Encode = 0, Decode = 1 };

// Either of them as a stream with one direction; the other direction raises an error.
class Base64Stream {
public:
    Base64Stream(std::iostream& baseStream, Base64StreamMode mode);
    bool CanRead() const { return reader && reader->BaseStream().good(); }
    bool CanWrite() const { return writer && writer->BaseStream().good(); }
    bool CanSeek() const { return false; }
    int ReadByte() { return Reader().ReadByte(); }
    int Read(std::span<std::uint8_t> bytes) { return Reader().Read(bytes); }
    void WriteByte(std::uint8_t byte) { Writer().Write(byte); }
    void Write(std::span<const std::uint8_t> bytes) { Writer().Write(bytes); }
    void Flush();

private:
    Base64Reader& Reader();
    Base64Writer& Writer();
    std::optional<Base64Reader> reader;
    std::optional<Base64Writer> writer;
};
