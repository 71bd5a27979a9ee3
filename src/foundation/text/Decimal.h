// A decimal number for money and prices: a whole number of up to 96 bits with 0 to 28 places behind the point, so
// that 0.1 + 0.2 is 0.3. It keeps its places ("1.50") but compares by value. Currency balances, catalog prices and the
// shares of a purchase are decimals.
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
  // By the 7 or 15 digits that the number is good for. What is no number or too large throws std::overflow_error, as
  // all arithmetic here does.
  explicit Decimal(float a_value);
  explicit Decimal(double a_value);

  // The stored form: low, middle and high word, then the places in bits 16 to 23 and the sign in bit 31. Words that
  // are no decimal throw std::invalid_argument.
  static Decimal FromWords(const std::array<uint32_t, 4>& a_words);
  std::array<uint32_t, 4> Words() const;

  bool IsNegative() const { return m_isNegative; }
  int Places() const { return m_places; }

  Decimal operator-() const;
  Decimal Abs() const;
  // Halves go to the even neighbour.
  Decimal Round(int a_places = 0) const;
  Decimal Truncate() const;

  // Toward zero.
  int32_t ToInt32() const;
  int64_t ToInt64() const;

  // Plain digits, with a group sign and an exponent allowed on reading. A text that is no number, or too large, gives
  // false and 0.
  std::string ToText() const;
  static bool TryParse(std::string_view a_text, Decimal& a_value);

  // A result that needs more than 28 places or 96 bits is rounded, halves to even.
  friend Decimal operator+(const Decimal& a_left, const Decimal& a_right);
  friend Decimal operator-(const Decimal& a_left, const Decimal& a_right) { return a_left + -a_right; }
  friend Decimal operator*(const Decimal& a_left, const Decimal& a_right);
  friend Decimal operator/(const Decimal& a_left, const Decimal& a_right);  // by zero throws std::domain_error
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
