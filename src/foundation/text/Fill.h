// Replaces numbered placeholders in a text: Fill("{0,-30}{1:x}", name, id). A placeholder may have a width (negative:
// left-aligned) and a format (see NumberFormat.h and DateTime.h). "{{" and "}}" are literal braces. Throws FormatError
// if a placeholder has no argument or the braces do not match.
#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "foundation/text/Culture.h"
#include "foundation/text/NumberFormat.h"

namespace qorv {

// An argument of Fill. It refers to the caller's value, so it must not outlive the call. Any type with ToText or
// ToString is accepted. Null values give an empty text.
class FillArgument {
 public:
  FillArgument(std::string_view a_text) : m_kind(Kind::Text), m_text(a_text) {}
  FillArgument(const std::string& a_text) : FillArgument(std::string_view(a_text)) {}
  FillArgument(const char* a_text) : FillArgument(a_text ? std::string_view(a_text) : std::string_view()) {}
  FillArgument(bool a_value) : FillArgument(a_value ? "True" : "False") {}
  FillArgument(float a_value) : m_kind(Kind::Float), m_float(a_value) {}
  FillArgument(double a_value) : m_kind(Kind::Double), m_double(a_value) {}

  template <std::integral T>
  FillArgument(T a_value) {
    if constexpr (std::signed_integral<T>) {
      m_kind = sizeof(T) > 4 ? Kind::Long : Kind::Int;
      m_long = a_value;
    } else {
      m_kind = sizeof(T) > 4 ? Kind::ULong : Kind::UInt;
      m_ulong = a_value;
    }
  }

  template <class T>
    requires(std::is_class_v<T> && !std::convertible_to<const T&, std::string_view>)
  FillArgument(const T& a_value) : m_kind(Kind::Other), m_other{&a_value, &Write<T>} {}

  void AppendTo(std::string& a_text, std::string_view a_format, const Culture& a_culture) const;

 private:
  enum class Kind : uint8_t { Text, Int, UInt, Long, ULong, Float, Double, Other };
  struct Other {
    const void* value;
    std::string (*write)(const void*, std::string_view a_format, const Culture&);
  };

  template <class T>
  static std::string Write(const void* a_value, std::string_view a_format, const Culture& a_culture) {
    const T& value = *static_cast<const T*>(a_value);
    if constexpr (std::same_as<T, Decimal>) {
      return FormatNumber(value, a_format, a_culture);
    } else if constexpr (requires { value.ToText(a_format); }) {
      return a_format.empty() ? value.ToText() : value.ToText(a_format);
    } else if constexpr (requires { value.ToText(); }) {
      return value.ToText();
    } else if constexpr (requires { value.ToString(); }) {
      return value.ToString();
    } else if constexpr (requires { FormatNumber(value, a_format, a_culture); }) {  // converts to a number
      return FormatNumber(value, a_format, a_culture);
    } else {  // a reference, pointer or optional value
      std::string text;
      if (value) FillArgument(*value).AppendTo(text, a_format, a_culture);
      return text;
    }
  }

  Kind m_kind;
  union {
    std::string_view m_text;
    int64_t m_long;
    uint64_t m_ulong;
    float m_float;
    double m_double;
    Other m_other;
  };
};

std::string FillList(const Culture& a_culture, std::string_view a_format, std::span<const FillArgument> a_arguments);

template <class... Arguments>
std::string Fill(std::string_view a_format, const Arguments&... a_arguments) {
  return FillList(Culture::Invariant(), a_format, std::array<FillArgument, sizeof...(Arguments)>{a_arguments...});
}

}  // namespace qorv
