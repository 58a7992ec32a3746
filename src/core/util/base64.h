#pragma once
#include <array>
#include <cstdint>
#include <istream>
#include <optional>
#include <ostream>
#include <string>
#include <string_view>

// Base64 byte by byte, on top of another stream.
class Base64Writer {
 public:
  explicit Base64Writer(std::ostream& out) : out_(out) {}
  ~Base64Writer() { Flush(); }
  Base64Writer(const Base64Writer&) = delete;
  Base64Writer& operator=(const Base64Writer&) = delete;

  void Write(std::uint8_t byte);
  void Write(std::string_view bytes);
  // What stands there is then complete; more bytes take the place of the padding.
  void Flush();

 private:
  std::ostream& out_;
  std::uint32_t group_ = 0;
  int pending_ = 0;  // bytes of the group
  bool isFlushed_ = true;
};

class Base64Reader {
 public:
  explicit Base64Reader(std::istream& in) : in_(in) {}
  std::optional<std::uint8_t> ReadByte();  // nothing at the end; throws std::runtime_error when it isn't base64
  std::string ReadAll();

 private:
  void ReadGroup();
  std::istream& in_;
  std::array<std::uint8_t, 3> bytes_{};
  int next_ = 0, count_ = 0;
};

std::string ToBase64(std::string_view bytes);
std::string FromBase64(const std::string& text);
