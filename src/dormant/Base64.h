#pragma once
// Encodes and decodes Base64 on top of another stream: standard alphabet, with padding, without line breaks.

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

// Encodes bytes: writes four characters for every three bytes. A flush in between writes a padded group,
// which the next bytes overwrite; for that, the base stream must be seekable.
class Base64Writer {
public:
    explicit Base64Writer(std::ostream& baseStream) : baseStream(baseStream) {}
    explicit Base64Writer(std::unique_ptr<std::ostream> stream)
        : owned(std::move(stream)), baseStream(*owned) {}
    ~Base64Writer();  // calls Dispose; errors are logged
    Base64Writer(const Base64Writer&) = delete;

    void Write(std::uint8_t byte);
    void Write(std::span<const std::uint8_t> bytes);
    void Flush();
    void Dispose();  // flushes this and, if owned, the base stream
    std::ostream& BaseStream() const { return baseStream; }
    bool AutoDisposeBaseStream() const { return bool(owned); }

private:
    std::unique_ptr<std::ostream> owned;
    std::ostream& baseStream;
    std::uint32_t buffer = 0;  // the current group of up to three bytes; the first is in bits 16 to 23
    int bufferIndex = 0;       // number of bytes in the group
    bool isFlushed = true, isDisposed = false;
};

// Decodes to bytes. Throws if the text contains invalid characters or ends in the middle of a group.
class Base64Reader {
public:
    explicit Base64Reader(std::istream& baseStream) : baseStream(baseStream) {}
    explicit Base64Reader(std::unique_ptr<std::istream> stream)
        : owned(std::move(stream)), baseStream(*owned) {}

    int ReadByte();                           // -1 at the end
    int Read(std::span<std::uint8_t> bytes);  // returns how many bytes were read
    std::istream& BaseStream() const { return baseStream; }
    bool AutoDisposeBaseStream() const { return bool(owned); }

private:
    bool ReadQuartet();
    std::unique_ptr<std::istream> owned;
    std::istream& baseStream;
    std::uint32_t buffer = 0;
    int bufferLength = 0;  // number of low bits that are still unread
    bool isPadded = false;
};

enum class Base64StreamMode { Encode = 0, Decode = 1 };

// An encoder or a decoder, depending on the mode. Reading from an encoder throws, as does writing to a
// decoder.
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
