/*
 * Converts between bytes and Base64 text in groups of three bytes and four characters. The writer
 * fills group_ and puts it out when it is full or flushed; the reader decodes a new group when
 * bytes_ is used up.
 */
#include "core/util/base64.h"

#include <sstream>

namespace {
constexpr std::string_view kCharacters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr char kPadding = '=';
}  // namespace

void Base64Writer::Write(std::uint8_t byte) {
  isFlushed_ = false;
  // The first byte takes bits 16 to 23, the second 8 to 15, the third 0 to 7.
  group_ |= static_cast<std::uint32_t>(byte) << (16 - 8 * pending_);
  if (++pending_ == 3) Flush();
}
void Base64Writer::Write(std::string_view bytes) {
  for (const char byte : bytes) Write(static_cast<std::uint8_t>(byte));
}
void Base64Writer::Flush() {
  if (std::exchange(isFlushed_, true)) return;
  const auto place = pending_ < 3 ? out_.tellp() : std::ostream::pos_type();
  // A group of n bytes needs n + 1 characters: "M" alone gives "TQ==".
  for (int i = 0; i < 4; ++i) out_.put(i <= pending_ ? kCharacters[group_ >> (18 - 6 * i) & 63] : kPadding);
  // An incomplete group stays in group_ and the stream steps back over it, so a later byte
  // overwrites it with a fuller one. This needs a seekable stream.
  if (pending_ < 3) {
    out_.seekp(place);
    return;
  }
  group_ = 0;
  pending_ = 0;
}

std::optional<std::uint8_t> Base64Reader::ReadByte() {
  if (next_ == count_) ReadGroup();
  if (next_ == count_) return std::nullopt;
  return bytes_[static_cast<std::size_t>(next_++)];
}
void Base64Reader::ReadGroup() {
  std::uint32_t group = 0;
  int padding = 0;
  for (int i = 0; i < 4; ++i) {
    char character = 0;
    if (!in_.get(character)) {
      // The text may end only between groups.
      if (i == 0) return;
      throw std::runtime_error("Unexpected end of stream.");
    }
    // Padding is accepted in the last two places only; elsewhere the lookup fails and throws.
    const bool isPadding = character == kPadding && i >= 2;
    const auto value = isPadding ? 0 : kCharacters.find(character);
    if (value == std::string_view::npos || (padding > 0 && !isPadding))
      throw std::runtime_error("Non-valid character in base64");
    padding += isPadding ? 1 : 0;
    group = group << 6 | static_cast<std::uint32_t>(value);
  }
  for (std::size_t i = 0; i < bytes_.size(); ++i) bytes_[i] = static_cast<std::uint8_t>(group >> (16 - 8 * i));
  next_ = 0;
  count_ = 3 - padding;
}
std::string Base64Reader::ReadAll() {
  std::string bytes;
  while (const auto byte = ReadByte()) bytes += static_cast<char>(*byte);
  return bytes;
}

std::string ToBase64(std::string_view bytes) {
  std::ostringstream out;
  // The temporary writer is destroyed at the end of this statement, which flushes the last group
  // before the text is taken.
  Base64Writer(out).Write(bytes);
  return out.str();
}
std::string FromBase64(const std::string& text) {
  std::istringstream in(text);
  return Base64Reader(in).ReadAll();
}
