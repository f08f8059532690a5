#pragma once
// Hashes, as lower-case hexadecimal text. The salt is appended to the data.

#include <string>
#include <string_view>

namespace HashUtilities {

enum class HashAlgorithm { Md5, Sha1, Sha256 };

std::string Hash(std::string_view data, std::string_view salt, HashAlgorithm hashAlgorithm);
std::string Md5Hash(std::string_view data, std::string_view salt = "");
std::string Sha1Hash(std::string_view data, std::string_view salt = "");
std::string SHA256HMAC(std::string_view textData, std::string_view key);  // as Base64 text

}  // namespace HashUtilities
