/*
 * Computes digests with GLib: Hash gives hexadecimal text for the data followed by the salt,
 * SHA256HMAC a keyed digest in Base64.
 */
#include "core/util/hash_utilities.h"

#include <glib.h>

#include "core/util/base64.h"

namespace {
using Text = std::unique_ptr<char, decltype(&g_free)>;
const guchar* Bytes(std::string_view data) { return reinterpret_cast<const guchar*>(data.data()); }
}  // namespace

std::string HashUtilities::Hash(std::string_view data, std::string_view salt, Algorithm algorithm) {
  const std::string salted = std::string(data) + std::string(salt);
  // GLib allocates this string, so it is released with g_free once the result has been copied.
  const Text hash(g_compute_checksum_for_data(algorithm == Algorithm::Md5 ? G_CHECKSUM_MD5 : G_CHECKSUM_SHA1,
                                              Bytes(salted), salted.size()),
                  g_free);
  return hash.get();
}

std::string HashUtilities::SHA256HMAC(std::string_view data, std::string_view key) {
  const std::unique_ptr<GHmac, decltype(&g_hmac_unref)> hmac(g_hmac_new(G_CHECKSUM_SHA256, Bytes(key), key.size()),
                                                             g_hmac_unref);
  g_hmac_update(hmac.get(), Bytes(data), static_cast<gssize>(data.size()));
  std::array<guint8, 32> digest{};
  // Goes in as the room in digest and comes back as the number of bytes written, 32 for SHA-256.
  gsize length = digest.size();
  g_hmac_get_digest(hmac.get(), digest.data(), &length);
  return ToBase64({reinterpret_cast<const char*>(digest.data()), length});
}
