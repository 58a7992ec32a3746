#pragma once
#include <string>
#include <string_view>

// Digests of texts and bytes. A salt is appended to what is hashed.
namespace HashUtilities {
enum class Algorithm { Md5, Sha1 };
std::string Hash(std::string_view data, std::string_view salt,
                 Algorithm algorithm);  // in lower-case hexadecimal digits
inline std::string Md5Hash(std::string_view data, std::string_view salt) { return Hash(data, salt, Algorithm::Md5); }
inline std::string Sha1Hash(std::string_view data, std::string_view salt) { return Hash(data, salt, Algorithm::Sha1); }
std::string SHA256HMAC(std::string_view data, std::string_view key);  // in Base64
}  // namespace HashUtilities
