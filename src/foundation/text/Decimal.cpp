/*
 * Calculates with decimals made of a 96-bit magnitude, 0 to 28 decimal places and a sign, so 1.50
 * is 150 with two places. Operations unpack their operands into Parts, work with 128-bit integers
 * or, where these could overflow, with the 192-bit Wide, and pack the result with Make. Results
 * that may be too long go through Fit or TryFit, which drop decimal places and round half to even.
 * A Tail carries what was cut off, so that digits dropped in several steps still round correctly.
 */
#include "foundation/text/Decimal.h"

#include <algorithm>
#include <bit>
#include <charconv>
#include <cmath>
#include <limits>
#include <stdexcept>

#include "foundation/text/Letters.h"
#include "foundation/text/SignificantDigits.h"

namespace qorv {
namespace {

__extension__ typedef unsigned __int128 U128;

constexpr int c_mostPlaces = 28;
constexpr U128 c_largest = (U128{1} << 96) - 1;

// The last power, 10^28, is below 2^96, so each entry can be a factor of Wide::Product.
constexpr auto c_powers = [] {
  std::array<U128, c_mostPlaces + 1> powers{1};
  for (size_t i = 1; i < powers.size(); ++i) powers[i] = powers[i - 1] * 10;
  return powers;
}();

[[noreturn]] void ThrowTooLarge() {
  throw std::overflow_error("The value is too large for a decimal.");
}

// The digits that were cut off, compared to half a unit of the last digit that was kept.
enum class Tail { None, BelowHalf, Half, AboveHalf };

// a_below describes digits cut off earlier, which are worth less than a_rest. They turn an exact
// half into more than half: a rest of 5 from a division by 10 is Half alone, but AboveHalf if
// something followed it.
Tail TailOf(U128 a_rest, U128 a_divisor, Tail a_below = Tail::None) {
  if (a_rest == 0 && a_below == Tail::None) return Tail::None;
  if (a_rest * 2 == a_divisor) return a_below == Tail::None ? Tail::Half : Tail::AboveHalf;
  return a_rest * 2 < a_divisor ? Tail::BelowHalf : Tail::AboveHalf;
}

// An exact half goes to the even neighbour: 2.5 becomes 2, and 3.5 becomes 4.
bool RoundsUp(Tail a_tail, U128 a_value) {
  return a_tail == Tail::AboveHalf || (a_tail == Tail::Half && a_value % 2);
}

// An integer of 192 bits, for the product of two magnitudes.
struct Wide {
  uint64_t limbs[3] = {};  // lowest first

  Wide() = default;
  explicit Wide(U128 a_value) : limbs{static_cast<uint64_t>(a_value), static_cast<uint64_t>(a_value >> 64), 0} {}

  // The factors must have at most 96 bits each.
  static Wide Product(U128 a_left, U128 a_right) {
    uint64_t leftLow = static_cast<uint64_t>(a_left), leftHigh = static_cast<uint64_t>(a_left >> 64);
    uint64_t rightLow = static_cast<uint64_t>(a_right), rightHigh = static_cast<uint64_t>(a_right >> 64);
    U128 low = U128{leftLow} * rightLow;
    // The high parts have at most 32 bits, so each cross product has at most 96 and the sum cannot
    // overflow 128 bits.
    U128 middle = U128{leftLow} * rightHigh + U128{leftHigh} * rightLow + (low >> 64);
    Wide product;
    product.limbs[0] = static_cast<uint64_t>(low);
    product.limbs[1] = static_cast<uint64_t>(middle);
    product.limbs[2] = leftHigh * rightHigh + static_cast<uint64_t>(middle >> 64);
    return product;
  }

  int Bits() const {
    for (int i = 2; i >= 0; --i)
      if (limbs[i]) return i * 64 + std::bit_width(limbs[i]);
    return 0;
  }

  // Divides in place and returns the remainder.
  uint64_t Divide(uint64_t a_divisor) {
    U128 rest = 0;
    for (int i = 2; i >= 0; --i) {
      // The rest is smaller than the divisor, so each partial quotient fits into 64 bits.
      U128 part = rest << 64 | limbs[i];
      limbs[i] = static_cast<uint64_t>(part / a_divisor);
      rest = part % a_divisor;
    }
    return static_cast<uint64_t>(rest);
  }

  void Add(const Wide& a_other) {
    U128 carry = 0;
    for (int i = 0; i < 3; ++i) {
      carry += U128{limbs[i]} + a_other.limbs[i];
      limbs[i] = static_cast<uint64_t>(carry);
      carry >>= 64;
    }
  }

  // a_other must not be larger.
  void Subtract(const Wide& a_other) {
    uint64_t borrow = 0;
    for (int i = 0; i < 3; ++i) {
      // If the limb is too small, the 128-bit difference wraps around and its upper half is not
      // zero, which signals the borrow.
      U128 part = U128{limbs[i]} - a_other.limbs[i] - borrow;
      limbs[i] = static_cast<uint64_t>(part);
      borrow = part >> 64 ? 1 : 0;
    }
  }

  std::strong_ordering operator<=>(const Wide& a_other) const {
    for (int i = 2; i > 0; --i)
      if (limbs[i] != a_other.limbs[i]) return limbs[i] <=> a_other.limbs[i];
    return limbs[0] <=> a_other.limbs[0];
  }
};

}  // namespace

struct Decimal::Parts {
  U128 magnitude;
  int places;
  bool isNegative;

  Parts(U128 a_magnitude, int a_places, bool a_isNegative)
      : magnitude(a_magnitude), places(a_places), isNegative(a_isNegative) {}
  explicit Parts(const Decimal& a_value)
      : magnitude(U128{a_value.m_high} << 64 | a_value.m_low),
        places(a_value.m_places),
        isNegative(a_value.m_isNegative) {}

  // The magnitude must fit into 96 bits, as higher bits would be lost. Zero gets no minus sign.
  static Decimal Make(U128 a_magnitude, int a_places, bool a_isNegative) {
    Decimal value;
    value.m_low = static_cast<uint64_t>(a_magnitude);
    value.m_high = static_cast<uint32_t>(a_magnitude >> 64);
    value.m_places = static_cast<uint8_t>(a_places);
    value.m_isNegative = a_isNegative && a_magnitude != 0;
    return value;
  }

  static Decimal Fit(const Wide& a_value, int a_places, bool a_isNegative, Tail a_tail = Tail::None) {
    Decimal value;
    if (!TryFit(a_value, a_places, a_isNegative, a_tail, value)) ThrowTooLarge();
    return value;
  }

  // Drops as many decimal places as necessary, and rounds once.
  static bool TryFit(Wide a_value, int a_places, bool a_isNegative, Tail a_tail, Decimal& a_result) {
    for (;;) {
      int bits = a_value.Bits();
      int surplus = a_places - c_mostPlaces;
      // 1233 / 4096 is slightly below log10(2), so this never drops too many digits.
      if (bits > 96) surplus = std::max({surplus, (bits - 97) * 1233 >> 12, 1});
      if (surplus <= 0) break;
      // Divide takes a 64-bit divisor, which 10^18 fits. The loop measures again after each step:
      // 130 bits give a first surplus of 9 digits. For 97 to 100 bits the estimate is 0, so the
      // minimum of 1 keeps the loop going.
      surplus = std::min(surplus, 18);
      if (surplus > a_places) return false;
      uint64_t divisor = static_cast<uint64_t>(c_powers[surplus]);
      uint64_t rest = a_value.Divide(divisor);
      a_tail = TailOf(rest, divisor, a_tail);
      a_places -= surplus;
    }
    U128 magnitude = U128{a_value.limbs[1]} << 64 | a_value.limbs[0];
    // Rounding up the largest magnitude gives 2^96, which has one bit too many. It goes through
    // the loop again and loses another place, or fails if there is none.
    if (RoundsUp(a_tail, magnitude) && ++magnitude > c_largest)
      return TryFit(Wide(magnitude), a_places, a_isNegative, Tail::None, a_result);
    a_result = Make(magnitude, a_places, a_isNegative);
    return true;
  }

  static Decimal FromDigits(double a_value, int a_most) {
    if (!std::isfinite(a_value)) ThrowTooLarge();
    SignificantDigits digits(a_value, a_most);
    // A value with more than 29 digits before the point exceeds 2^96. The check also keeps -places
    // within c_powers below.
    if (digits.point > 29) ThrowTooLarge();
    uint64_t magnitude = 0;
    std::from_chars(digits.digits, digits.digits + digits.count, magnitude);
    int places = digits.count - digits.point;
    if (places < 0) return Fit(Wide::Product(magnitude, c_powers[-places]), 0, a_value < 0);
    // Tiny values lose all their digits in Fit and end as a plain 0 here.
    return WithoutZeros(Parts(Fit(Wide(magnitude), places, a_value < 0)), 0);
  }

  static Decimal WithoutZeros(Parts a_value, int a_leastPlaces) {
    while (a_value.places > a_leastPlaces && a_value.magnitude % 10 == 0) {
      a_value.magnitude /= 10;
      --a_value.places;
    }
    return Make(a_value.magnitude, a_value.places, a_value.isNegative);
  }
};

Decimal::Decimal(float a_value) : Decimal(Parts::FromDigits(a_value, SignificantDigits::c_ofFloat)) {}
Decimal::Decimal(double a_value) : Decimal(Parts::FromDigits(a_value, SignificantDigits::c_ofDouble)) {}

// The first three words are the magnitude, lowest first. The fourth has the places in bits 16 to
// 23 and the sign in bit 31; its other bits must be zero. So -1.5 is 15, 0, 0, 0x80010000. Words()
// writes the same layout.
Decimal Decimal::FromWords(const std::array<uint32_t, 4>& a_words) {
  uint32_t places = a_words[3] >> 16 & 0xFF;
  if ((a_words[3] & 0x7F00FFFF) || places > c_mostPlaces)
    throw std::invalid_argument("The words are not a valid decimal.");
  U128 magnitude = U128{a_words[2]} << 64 | U128{a_words[1]} << 32 | a_words[0];
  return Parts::Make(magnitude, static_cast<int>(places), a_words[3] >> 31);
}

std::array<uint32_t, 4> Decimal::Words() const {
  return {static_cast<uint32_t>(m_low), static_cast<uint32_t>(m_low >> 32), m_high,
          uint32_t{m_places} << 16 | uint32_t{m_isNegative} << 31};
}

Decimal Decimal::operator-() const {
  Parts parts(*this);
  return Parts::Make(parts.magnitude, parts.places, !parts.isNegative);
}

Decimal Decimal::Abs() const {
  return m_isNegative ? -*this : *this;
}

// Does not add places: 1.5 rounded to 2 places stays 1.5. For 2.345 and 2 places, 2345 / 10 leaves
// 234 and an exact half; 234 is even, so the result is 2.34.
Decimal Decimal::Round(int a_places) const {
  if (a_places < 0 || a_places > c_mostPlaces) throw std::invalid_argument("A decimal has 0 to 28 places.");
  Parts parts(*this);
  if (parts.places <= a_places) return *this;
  U128 divisor = c_powers[parts.places - a_places];
  U128 magnitude = parts.magnitude / divisor;
  if (RoundsUp(TailOf(parts.magnitude % divisor, divisor), magnitude)) ++magnitude;
  return Parts::Make(magnitude, a_places, parts.isNegative);
}

Decimal Decimal::Truncate() const {
  Parts parts(*this);
  return Parts::Make(parts.magnitude / c_powers[parts.places], 0, parts.isNegative);
}

int64_t Decimal::ToInt64() const {
  Parts whole(Truncate());
  // The negative range reaches one further, to -2^63. The negation below is done unsigned, since
  // 2^63 has no positive int64_t.
  U128 limit = U128{std::numeric_limits<int64_t>::max()} + whole.isNegative;
  if (whole.magnitude > limit) throw std::overflow_error("The value is too large for a whole number.");
  uint64_t magnitude = static_cast<uint64_t>(whole.magnitude);
  return static_cast<int64_t>(whole.isNegative ? 0 - magnitude : magnitude);
}

int32_t Decimal::ToInt32() const {
  int64_t value = ToInt64();
  if (value != static_cast<int32_t>(value)) throw std::overflow_error("The value is too large for a whole number.");
  return static_cast<int32_t>(value);
}

std::string Decimal::ToText() const {
  Parts parts(*this);
  char digits[40];
  char* end = digits + sizeof digits;
  char* start = end;
  // Writes the digits from the last to the first. The loop goes on until one digit stands before
  // the point, so 5 with two places becomes "0.05".
  for (int count = 0; parts.magnitude != 0 || count <= parts.places; ++count) {
    if (count == parts.places && count > 0) *--start = '.';
    *--start = static_cast<char>('0' + static_cast<int>(parts.magnitude % 10));
    parts.magnitude /= 10;
  }
  if (parts.isNegative) *--start = '-';
  return {start, end};
}

// Accepts a sign, commas before the point, and an exponent. a_value is 0 after a failure.
bool Decimal::TryParse(std::string_view a_text, Decimal& a_value) {
  a_value = Decimal();
  a_text = Trim(a_text);
  bool isNegative = a_text.starts_with('-');
  if (isNegative || a_text.starts_with('+')) a_text.remove_prefix(1);

  constexpr U128 c_full = U128{1} << 124;  // below this limit another digit fits
  U128 magnitude = 0;
  int64_t places = 0;
  Tail tail = Tail::None;
  bool hasDigits = false, hasPoint = false;
  size_t i = 0;
  for (; i < a_text.size(); ++i) {
    char character = a_text[i];
    if (character == ',' && hasDigits && !hasPoint) continue;
    if (character == '.' && !hasPoint) {
      hasPoint = true;
      continue;
    }
    if (character < '0' || character > '9') break;
    hasDigits = true;
    if (magnitude < c_full) {
      magnitude = magnitude * 10 + static_cast<unsigned>(character - '0');
      places += hasPoint;
    } else {
      // The magnitude is already far above 96 bits, so TryFit will drop digits and needs to know
      // just whether anything non-zero followed. An unstored digit before the point counts as a
      // negative place.
      if (character != '0') tail = Tail::BelowHalf;
      places -= !hasPoint;
    }
  }
  if (!hasDigits) return false;
  if (i < a_text.size()) {
    if (a_text[i] != 'e' && a_text[i] != 'E') return false;
    const char* start = a_text.data() + i + 1;
    const char* end = a_text.data() + a_text.size();
    // std::from_chars does not accept a plus sign, so it is skipped here. "+-5" keeps it and is
    // refused.
    if (start != end && *start == '+' && start + 1 != end && start[1] != '-') ++start;
    int exponent = 0;
    auto read = std::from_chars(start, end, exponent);
    if (read.ec == std::errc::invalid_argument || read.ptr != end) return false;
    // The replacement is large enough to end as zero or as too large below.
    if (read.ec == std::errc::result_out_of_range) exponent = *start == '-' ? -100'000 : 100'000;
    places -= exponent;
  }

  // Zero keeps its written places where possible: "0.00" has two, while "0e5" has none.
  if (magnitude == 0) places = std::clamp<int64_t>(places, 0, c_mostPlaces);
  // The magnitude has at most 39 digits, so with more than 100 places nothing is left within 28.
  if (places > 100) magnitude = 0, places = c_mostPlaces;
  Wide value(magnitude);
  if (places < 0) {
    if (places < -c_mostPlaces || magnitude > c_largest) return false;
    value = Wide::Product(magnitude, c_powers[-places]);
    places = 0;
  }
  return Parts::TryFit(value, static_cast<int>(places), isNegative, tail, a_value);
}

Decimal operator+(const Decimal& a_left, const Decimal& a_right) {
  Decimal::Parts left(a_left), right(a_right);
  if (left.places < right.places) std::swap(left, right);  // now the left one has at least as many places
  int missing = left.places - right.places;
  // 10^9 has 30 bits, so the scaled magnitude has at most 126 and the sum fits into 128. For 1.5 +
  // 0.25 the operands are swapped, 15 is scaled to 150, and 25 + 150 gives 1.75.
  if (missing <= 9) {
    U128 scaled = right.magnitude * c_powers[missing];
    if (left.isNegative == right.isNegative) {
      left.magnitude += scaled;
    } else if (left.magnitude >= scaled) {
      left.magnitude -= scaled;
    } else {
      // The operand with fewer places has the larger value here, so its sign wins.
      left.magnitude = scaled - left.magnitude;
      left.isNegative = right.isNegative;
    }
    if (left.magnitude <= c_largest) return Decimal::Parts::Make(left.magnitude, left.places, left.isNegative);
    return Decimal::Parts::Fit(Wide(left.magnitude), left.places, left.isNegative);
  }
  Wide sum(left.magnitude), scaled = Wide::Product(right.magnitude, c_powers[missing]);
  if (left.isNegative == right.isNegative) {
    sum.Add(scaled);
  } else if (sum >= scaled) {
    sum.Subtract(scaled);
  } else {
    std::swap(sum, scaled);
    sum.Subtract(scaled);
    left.isNegative = right.isNegative;
  }
  return Decimal::Parts::Fit(sum, left.places, left.isNegative);
}

Decimal operator*(const Decimal& a_left, const Decimal& a_right) {
  Decimal::Parts left(a_left), right(a_right);
  // The places add up, to 56 at most, and trailing zeros stay: 1.5 * 2.0 is 300 with two places,
  // 3.00.
  return Decimal::Parts::Fit(Wide::Product(left.magnitude, right.magnitude), left.places + right.places,
                             left.isNegative != right.isNegative);
}

Decimal operator/(const Decimal& a_left, const Decimal& a_right) {
  Decimal::Parts left(a_left), right(a_right);
  if (right.magnitude == 0) throw std::domain_error("A decimal was divided by zero.");
  bool isNegative = left.isNegative != right.isNegative;
  U128 quotient = left.magnitude / right.magnitude, rest = left.magnitude % right.magnitude;
  // Negative if the divisor has more places. The loop then has to append digits even without a
  // remainder: 10 / 0.05 starts as 2 with -2 places and becomes 200.
  int places = left.places - right.places;
  int wantedPlaces = std::max(places, 0);

  // Long division by up to 9 digits at a time, so that the remainder still fits.
  while (places < 0 || (rest != 0 && places < c_mostPlaces)) {
    int digits = std::min(9, (places < 0 ? 0 : c_mostPlaces) - places);
    U128 longer = 0;
    // Tries fewer digits until the longer quotient fits into 96 bits. If not even one fits, the
    // remainder decides the rounding below.
    for (; digits > 0; --digits) {
      longer = quotient * c_powers[digits] + rest * c_powers[digits] / right.magnitude;
      if (longer <= c_largest) break;
    }
    if (digits == 0) break;
    rest = rest * c_powers[digits] % right.magnitude;
    quotient = longer;
    places += digits;
  }
  if (places < 0) ThrowTooLarge();
  if (rest != 0) return Decimal::Parts::Fit(Wide(quotient), places, isNegative, TailOf(rest, right.magnitude));
  // An exact quotient loses the zeros that the loop appended: 1 / 8 becomes 0.125000000 and then
  // 0.125.
  return Decimal::Parts::WithoutZeros({quotient, places, isNegative}, wantedPlaces);
}

std::strong_ordering operator<=>(const Decimal& a_left, const Decimal& a_right) {
  Decimal::Parts left(a_left), right(a_right);
  if (left.isNegative != right.isNegative) return right.isNegative <=> left.isNegative;
  // Of two negative values, the one with the larger magnitude is smaller.
  if (left.isNegative) std::swap(left, right);
  if (left.places == right.places)
    return left.magnitude < right.magnitude   ? std::strong_ordering::less
           : left.magnitude > right.magnitude ? std::strong_ordering::greater
                                              : std::strong_ordering::equal;
  // Both sides are scaled to the same number of places, so 1.5 equals 1.50.
  int places = std::max(left.places, right.places);
  return Wide::Product(left.magnitude, c_powers[places - left.places]) <=>
         Wide::Product(right.magnitude, c_powers[places - right.places]);
}

}  // namespace qorv
