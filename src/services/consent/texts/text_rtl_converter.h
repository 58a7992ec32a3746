#pragma once
#include <string>

// Prepares texts that are read from right to left for labels that draw from left to right.
struct TextRtlConverter {
  static std::string SwitchRTL(const std::string& input);  // the letters in reverse order
  // Joins Arabic letters and puts each line in the order in which it is seen. Latin words stay readable, figures
  // become Arabic ones, marks above and below the letters go.
  static std::string ShapeArabic(const std::string& text);
};
