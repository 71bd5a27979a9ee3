// A decimal number for money and prices: an integer of up to 96 bits with 0 to 28 decimal places, so that 0.1 + 0.2 is
// exactly 0.3. It keeps trailing zeros ("1.50"), but compares by value.
#pragma once

#include <array>
#include <compare>
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

namespace qorv {

class Decimal {
 public:
  constexpr Decimal() = default;
  template <std::integral T>
  constexpr Decimal(T a_value)
      : m_low(static_cast<uint64_t>(a_value)), m_isNegative(std::is_signed_v<T> && a_value < T{}) {
    if (m_isNegative) m_low = 0 - m_low;
  }
  // Rounds to the 7 or 15 significant digits of the type. Throws std::overflow_error for NaN, infinities and values
  // that are too large, as all arithmetic here does for results that are too large.
  explicit Decimal(float a_value);
  explicit Decimal(double a_value);

  // The stored form: the low, middle and high word, then a word with the number of decimal places in bits 16 to 23 and
  // the sign in bit 31. FromWords throws std::invalid_argument for invalid words.
  static Decimal FromWords(const std::array<uint32_t, 4>& a_words);
  std::array<uint32_t, 4> Words() const;

  bool IsNegative() const { return m_isNegative; }
  int Places() const { return m_places; }

  Decimal operator-() const;
  Decimal Abs() const;
  // Rounds halves to the even neighbour.
  Decimal Round(int a_places = 0) const;
  Decimal Truncate() const;

  // Round toward zero.
  int32_t ToInt32() const;
  int64_t ToInt64() const;

  // Plain digits. TryParse also accepts group separators and an exponent. It returns false and 0 if the text is not a
  // number or the number is too large.
  std::string ToText() const;
  static bool TryParse(std::string_view a_text, Decimal& a_value);

  // Results that need more than 28 decimal places or 96 bits are rounded, halves to even.
  friend Decimal operator+(const Decimal& a_left, const Decimal& a_right);
  friend Decimal operator-(const Decimal& a_left, const Decimal& a_right) { return a_left + -a_right; }
  friend Decimal operator*(const Decimal& a_left, const Decimal& a_right);
  friend Decimal operator/(const Decimal& a_left, const Decimal& a_right);  // throws std::domain_error if a_right is 0
  Decimal& operator+=(const Decimal& a_other) { return *this = *this + a_other; }
  Decimal& operator-=(const Decimal& a_other) { return *this = *this - a_other; }
  Decimal& operator*=(const Decimal& a_other) { return *this = *this * a_other; }
  Decimal& operator/=(const Decimal& a_other) { return *this = *this / a_other; }

  friend std::strong_ordering operator<=>(const Decimal& a_left, const Decimal& a_right);
  friend bool operator==(const Decimal& a_left, const Decimal& a_right) { return (a_left <=> a_right) == 0; }

 private:
  struct Parts;

  uint64_t m_low = 0;
  uint32_t m_high = 0;
  uint8_t m_places = 0;
  bool m_isNegative = false;
};

}  // namespace qorv
