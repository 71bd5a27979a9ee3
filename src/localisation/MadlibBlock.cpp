#include "localisation/MadlibBlock.h"

#include <algorithm>
#include <optional>

#include "foundation/text/Fill.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(MadlibBlock) {}
QORV_DESCRIBE(MadlibBlockList) {}

namespace {

// Returns the position of the brackets at the end of a text, or npos. "Bob[m]" is shown as "Bob" and selects the
// options marked with "m".
size_t FindSuffix(std::string_view a_text) {
  if (a_text.ends_with('\n')) a_text.remove_suffix(1);
  if (!a_text.ends_with(']')) return a_text.npos;
  a_text.remove_suffix(1);
  const size_t before = a_text.rfind(']');
  return a_text.find('[', before == a_text.npos ? 0 : before);
}

std::string OptionOf(std::string_view a_text) {
  const size_t suffix = FindSuffix(a_text);
  if (suffix == a_text.npos) return "";
  return std::string(a_text.substr(suffix + 1, a_text.rfind(']') - suffix - 1));
}
std::string OptionOf(uint64_t a_value) {
  return a_value <= 1 ? "[1]" : "";
}
template <class T>
std::string OptionOf(T a_value) {
  std::string option = a_value >= -1 && a_value <= 1 ? "[1" : "";
  if (a_value < 0) option += option.empty() ? "[-" : "-";
  return option.empty() ? option : option + "]";
}

// Converts the value to the widest type of its kind. Returns nullopt if it is not of one of these types.
template <class Wide, class... Types>
std::optional<Wide> Read(const Value& a_value) {
  std::optional<Wide> result;
  const auto read = [&](const auto* a_found) {
    if (a_found) result = static_cast<Wide>(*a_found);
  };
  (read(a_value.Get<Types>()), ...);
  return result;
}
std::optional<int64_t> AsSigned(const Value& a_value) {
  return Read<int64_t, signed char, short, int, long, long long>(a_value);
}
std::optional<uint64_t> AsUnsigned(const Value& a_value) {
  return Read<uint64_t, unsigned char, unsigned short, unsigned int, unsigned long, unsigned long long>(a_value);
}
std::optional<double> AsFloating(const Value& a_value) {
  return Read<double, float, double>(a_value);
}

// Formats numbers. The flags are t: with group separators, -: left-aligned, 0: padded with zeros, +: always with a
// sign, a: absolute value, z: without trailing zeros.
class NumberWriter {
 public:
  NumberWriter(std::string_view a_flags, int32_t a_width) : m_flags(a_flags), m_width(a_width) {
    if (!Has('t')) m_culture.groupSign = "";
  }

  bool Has(char a_flag) const { return m_flags.find(a_flag) != m_flags.npos; }

  template <class T>
  std::string Write(T a_value, int32_t a_precision) const {
    const FillArgument arguments[] = {a_value};
    std::string text = FillList(m_culture, GetFormatString(a_precision), arguments);
    if (std::is_floating_point_v<T> && Has('z')) TrimZeros(text);
    if (Has('0') && !Has('-')) std::ranges::replace(text, ' ', '0');
    return text;
  }

 private:
  std::string GetFormatString(int32_t a_precision) const {
    const int32_t width = !Has('-') ? m_width : m_width < 1 ? -1 : -m_width;
    std::string format = "{0";
    if (width != 0) format += "," + std::to_string(width);
    if (Has('+')) {
      const std::string digits = a_precision < 1 ? "0" : "0." + std::string(static_cast<size_t>(a_precision), '0');
      return format + ":+" + digits + ";-" + digits + ";+" + digits + "}";
    }
    return format + ":N" + std::to_string(a_precision) + "}";
  }

  void TrimZeros(std::string& a_text) const {
    const size_t sign = a_text.find(m_culture.decimalSign);
    if (sign == a_text.npos) return;
    const size_t end = a_text.find_last_not_of(' ') + 1;  // keeps the spaces that pad the text
    size_t kept = a_text.find_last_not_of('0', end - 1) + 1;
    if (kept == sign + m_culture.decimalSign.size()) kept = sign;
    a_text.erase(kept, end - kept);
  }

  std::string_view m_flags;
  int32_t m_width;
  Culture m_culture = Culture::Current();
};

class ValueArg final : public MadlibArg {
 public:
  ValueArg(std::string a_token, Value a_value)
      : m_madlibToken(std::move(a_token)), m_madlibArgument(std::move(a_value)) {}

  const std::string& Token() const override { return m_madlibToken; }
  Ref<MadlibArg> Clone() const override { return New<ValueArg>(m_madlibToken, m_madlibArgument); }

  // Replaces the value. Returns false if the new one is of another type.
  bool Take(Value& a_value) {
    if (&m_madlibArgument.Type() != &a_value.Type()) return false;
    m_madlibArgument = std::move(a_value);
    return true;
  }

  std::string GetOptionBlock() const override {
    if (const auto number = AsSigned(m_madlibArgument)) return OptionOf(*number);
    if (const auto number = AsUnsigned(m_madlibArgument)) return OptionOf(*number);
    if (const auto number = AsFloating(m_madlibArgument)) return OptionOf(*number);
    const std::string* text = m_madlibArgument.Get<std::string>();
    return text ? OptionOf(std::string_view(*text)) : "";
  }

  std::string Format(std::string_view a_flags, int32_t a_width, int32_t a_precision) const override {
    const NumberWriter writer(a_flags, a_width);
    if (const auto number = AsSigned(m_madlibArgument)) {
      // INT64_MIN has no positive counterpart and remains negative.
      const bool turns = writer.Has('a') && *number < 0;
      return writer.Write(turns ? static_cast<int64_t>(0 - static_cast<uint64_t>(*number)) : *number, 0);
    }
    if (const auto number = AsUnsigned(m_madlibArgument)) return writer.Write(*number, 0);
    if (const auto number = AsFloating(m_madlibArgument)) {
      return writer.Write(writer.Has('a') && *number < 0 ? -*number : *number, a_precision);
    }
    std::string text = m_madlibArgument.IsNone() ? "" : m_madlibArgument.ToText();
    const size_t suffix = FindSuffix(text);
    if (suffix != text.npos) text.resize(suffix);
    return text;
  }

 private:
  std::string m_madlibToken;
  Value m_madlibArgument;
};

auto Find(const std::vector<Ref<MadlibArg>>& a_args, std::string_view a_token) {
  return std::ranges::find_if(a_args, [&](const Ref<MadlibArg>& a_arg) { return a_arg->Token() == a_token; });
}

}  // namespace

bool MadlibBlock::ContainsArg(std::string_view a_token) const {
  return Find(m_madlibs, a_token) != m_madlibs.end();
}

bool MadlibBlock::RemoveExistingArg(std::string_view a_token) {
  const auto found = Find(m_madlibs, a_token);
  if (found == m_madlibs.end()) return false;
  m_madlibs.erase(found);
  return true;
}

void MadlibBlock::SetArg(std::string a_token, Value a_value) {
  const auto found = Find(m_madlibs, a_token);
  if (found != m_madlibs.end()) {
    if (static_cast<ValueArg&>(**found).Take(a_value)) return;
    m_madlibs.erase(found);
  }
  m_madlibs.push_back(New<ValueArg>(std::move(a_token), std::move(a_value)));
}

bool MadlibBlockList::Contains(const MadlibBlock* a_block) const {
  return std::ranges::find(m_madlibBlocks, a_block, &Ref<MadlibBlock>::Get) != m_madlibBlocks.end();
}

bool MadlibBlockList::Remove(const MadlibBlock* a_block) {
  const auto found = std::ranges::find(m_madlibBlocks, a_block, &Ref<MadlibBlock>::Get);
  if (found == m_madlibBlocks.end()) return false;
  m_madlibBlocks.erase(found);
  return true;
}

}  // namespace qorv
