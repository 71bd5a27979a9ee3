// Reads numbers and characters from a text. Used to parse DateTime and TimeSpan.
#pragma once

#include <cstdint>
#include <string_view>

namespace qorv {

class DigitReader {
 public:
  explicit DigitReader(std::string_view a_text) : m_rest(a_text) {}

  bool IsAtEnd() const { return m_rest.empty(); }
  bool IsAt(char a_character) const { return !m_rest.empty() && m_rest.front() == a_character; }

  void SkipBlanks() {
    while (!m_rest.empty() && (m_rest.front() == ' ' || (m_rest.front() >= '\t' && m_rest.front() <= '\r')))
      m_rest.remove_prefix(1);
  }

  bool Skip(char a_character) {
    if (!IsAt(a_character)) return false;
    m_rest.remove_prefix(1);
    return true;
  }

  bool Skip(std::string_view a_text) {
    if (!m_rest.starts_with(a_text)) return false;
    m_rest.remove_prefix(a_text.size());
    return true;
  }

  void SkipDigits() {
    while (IsAtDigit()) m_rest.remove_prefix(1);
  }

  // Reads up to a_most digits. Returns false if there are fewer than a_least, or if a_most is above 18.
  bool Number(int a_least, int a_most, int64_t& a_number) {
    a_number = 0;
    if (a_most > 18) return false;
    int count = 0;
    for (; count < a_most && IsAtDigit(); ++count) a_number = a_number * 10 + TakeDigit();
    return count >= a_least;
  }

  // Reads the 1 to 7 digits after the decimal point of seconds, as ticks.
  bool Fraction(int64_t& a_ticks) {
    size_t before = m_rest.size();
    if (!Number(1, 7, a_ticks)) return false;
    for (size_t digits = before - m_rest.size(); digits < 7; ++digits) a_ticks *= 10;
    return true;
  }

 private:
  bool IsAtDigit() const { return !m_rest.empty() && m_rest.front() >= '0' && m_rest.front() <= '9'; }
  int TakeDigit() {
    int digit = m_rest.front() - '0';
    m_rest.remove_prefix(1);
    return digit;
  }

  std::string_view m_rest;
};

}  // namespace qorv
