/*
 * Computes salted hashes as lowercase hex digits, and keyed SHA-256 codes as Base64, with OpenSSL.
 * Md5Hash and Sha1Hash only choose the algorithm for Hash.
 */
#include "utils/HashUtilities.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <array>
#include <stdexcept>

using Digest = std::array<std::uint8_t, EVP_MAX_MD_SIZE>;

std::string HashUtilities::Hash(std::string_view data, std::string_view salt, HashAlgorithm hashAlgorithm) {
    const EVP_MD* algorithm = hashAlgorithm == HashAlgorithm::Md5    ? EVP_md5()
                              : hashAlgorithm == HashAlgorithm::Sha1 ? EVP_sha1()
                                                                     : EVP_sha256();
    // The salt goes after the data; the other order would give different hashes.
    const std::string salted = std::string(data) + std::string(salt);
    Digest digest;
    unsigned size = 0;
    if (!EVP_Digest(salted.data(), salted.size(), digest.data(), &size, algorithm, nullptr))
        throw std::runtime_error("OpenSSL can't compute the hash");

    std::string text;
    // Only the first `size` bytes are filled: 20 for SHA-1, which gives 40 digits. The high half
    // of a byte comes first, so 0xA5 becomes "a5".
    for (unsigned i = 0; i < size; ++i)
        for (int digit : {digest[i] >> 4, digest[i] & 15}) text += "0123456789abcdef"[digit];
    return text;
}

std::string HashUtilities::Md5Hash(std::string_view data, std::string_view salt) {
    return Hash(data, salt, HashAlgorithm::Md5);
}

std::string HashUtilities::Sha1Hash(std::string_view data, std::string_view salt) {
    return Hash(data, salt, HashAlgorithm::Sha1);
}

std::string HashUtilities::SHA256HMAC(std::string_view textData, std::string_view key) {
    Digest digest;
    unsigned size = 0;
    if (!HMAC(EVP_sha256(), key.data(), int(key.size()),
              reinterpret_cast<const unsigned char*>(textData.data()), textData.size(), digest.data(), &size))
        throw std::runtime_error("OpenSSL can't compute the HMAC");
    // Base64 turns each 3 bytes, or a last incomplete group, into 4 characters. For the 32 bytes
    // of SHA-256 that is 11 groups, so 44 characters and the final 0, which pop_back removes.
    std::string text((size + 2) / 3 * 4 + 1, '\0');  // EVP_EncodeBlock also writes a final 0
    EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), digest.data(), int(size));
    text.pop_back();
    return text;
}
