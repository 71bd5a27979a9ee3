/*
 * Splits a JSON text into tokens, one for each call of Next, without building a tree. Next decides
 * from the previous token and a stack of open brackets what must follow, such as a colon, a comma
 * or a name. RapidJSON scans strings, true, false and null, while numbers are parsed here. The
 * data of the current token lies in shared fields that the next token overwrites, so callers must
 * take what they need before they go on.
 */
#include "foundation/json/JsonTokens.h"

#include <fmt/format.h>
#include <rapidjson/error/en.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/reader.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

#include "foundation/text/Numbers.h"

namespace qorv {
namespace {

// A text that was cut by its length may end with half of a surrogate pair. Such a half reads as U+FFFD. Without this,
// the parser would reject the whole document for a lone high surrogate, and accept a lone low one as a character.
void ReplaceLoneHighSurrogates(std::string& a_text, size_t a_from) {
  const auto unitAt = [&](size_t a_at) {
    uint32_t unit = 0;
    const bool isEscape = a_text.compare(a_at, 2, "\\u") == 0 && a_at + 6 <= a_text.size();
    return isEscape && TryParseHex(std::string_view(a_text).substr(a_at + 2, 4), unit) ? unit : 0;
  };
  // The loop ends when find gives npos, and also at a backslash in the last place, which has
  // nothing after it.
  for (size_t at = a_from; (at = a_text.find('\\', at)) < a_text.size() - 1;) {
    const bool isFirst = (unitAt(at) & 0xFC00) == 0xD800;
    // The upper six bits tell the halves apart: 0xD83D gives 0xD800, a first half, and 0xDE00
    // gives 0xDC00, a second one. The length is checked first because compare throws for a
    // position past the end.
    const bool isPair = isFirst && at + 6 < a_text.size() && (unitAt(at + 6) & 0xFC00) == 0xDC00;
    // Four digits replace four, so the text keeps its length and stays in place. Scalars::Read
    // relies on this for its pointer and offsets.
    if (isFirst && !isPair) a_text.replace(at + 2, 4, "fffd");
    // A step of 2 passes the escaped character too. In an escaped backslash followed by "ud800",
    // the second backslash is thus not taken for the start of an escape.
    at += isPair ? 12 : 2;
  }
}
void ReplaceLoneLowSurrogates(std::string& a_text) {
  for (size_t at = 0; (at = a_text.find('\xED', at)) != std::string::npos; ++at) {
    // In UTF-8 the second halves U+DC00 to U+DFFF start with ED and a byte from B0 on; ED with a
    // smaller byte may be an ordinary character. The replacement is three bytes long as well.
    if (static_cast<uint8_t>(a_text[at + 1]) >= 0xB0) a_text.replace(at, 3, "\uFFFD");
  }
}

const char* NameOf(JsonToken a_kind) {
  // In the order of JsonToken, which serves as the index.
  static constexpr const char* c_names[] = {"the end of the text",
                                            "the start of an object",
                                            "the end of an object",
                                            "the start of an array",
                                            "the end of an array",
                                            "a name",
                                            "a whole number",
                                            "a fraction",
                                            "a text",
                                            "true or false",
                                            "a date",
                                            "null"};
  return c_names[static_cast<size_t>(a_kind)];
}

}  // namespace

// Reads a string, true, false or null with RapidJSON. JsonTokens itself reads objects and arrays, because RapidJSON can
// only parse a document as a whole, and numbers, because RapidJSON converts some of them wrongly.
class JsonTokens::Scalars : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Scalars> {
 public:
  explicit Scalars(JsonTokens& a_tokens) : m_tokens(a_tokens) {}

  void Read() {
    // Makes the parser stop after one value instead of objecting to the text behind it.
    constexpr unsigned c_flags = rapidjson::kParseStopWhenDoneFlag;
    const char* rest = m_tokens.m_text.data() + m_tokens.m_at;
    const size_t length = m_tokens.m_text.size() - m_tokens.m_at;
    rapidjson::MemoryStream stream(rest, length);
    rapidjson::ParseResult result = m_reader.Parse<c_flags>(stream, *this);
    if (result.Code() == rapidjson::kParseErrorStringUnicodeSurrogateInvalid) {
      // Runs only after this error, so other texts cost no extra pass. It repairs all the rest of
      // the text at once, so later strings do not fail for the same reason.
      ReplaceLoneHighSurrogates(m_tokens.m_text, m_tokens.m_at);
      stream = rapidjson::MemoryStream(rest, length);
      result = m_reader.Parse<c_flags>(stream, *this);
    }
    if (result.IsError())
      throw JsonError(rapidjson::GetParseError_En(result.Code()), m_tokens.m_text, m_tokens.m_at + result.Offset());
    // Tell counts the characters used from the start of this value, so the next token begins right
    // behind it.
    m_tokens.m_at += stream.Tell();
  }

  bool Null() { return Take(JsonToken::Null); }
  bool Bool(bool a_value) { return Take(JsonToken::Bool, a_value); }
  bool String(const char* a_text, rapidjson::SizeType a_length, bool) {
    m_tokens.m_string.assign(a_text, a_length);
    ReplaceLoneLowSurrogates(m_tokens.m_string);
    return Take(JsonToken::Text);
  }

 private:
  bool Take(JsonToken a_kind, int64_t a_whole = 0) {
    m_tokens.m_kind = a_kind;
    m_tokens.m_whole = a_whole;
    return true;
  }

  JsonTokens& m_tokens;
  rapidjson::Reader m_reader;
};

// For a number outside the range of a double: true if it is too close to 0, false if it is too large.
static bool IsNearlyZero(std::string_view a_number) {
  // Finds out whether the number is below 1. For 0.001e-400 the point is at 1 and the first digit
  // other than 0 at 4, so the exponent -400 is compared with 3: too small. For 12e400 it is 400
  // against -2: too large.
  const size_t mark = std::min(a_number.find_first_of("eE"), a_number.size());
  const std::string_view digits = a_number.substr(0, mark);
  const auto point = static_cast<int64_t>(std::min(digits.find('.'), digits.size()));
  const auto first = static_cast<int64_t>(digits.find_first_of("123456789"));
  int64_t exponent = 0;
  if (mark < a_number.size()) {
    std::string_view text = a_number.substr(mark + 1);
    if (text.starts_with('+')) text.remove_prefix(1);
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), exponent);
    // The exponent does not even fit into 64 bits, so its sign alone decides.
    if (error == std::errc::result_out_of_range) return text.starts_with('-');
  }
  return exponent < first - point;
}

void JsonTokens::ReadNumber() {
  const char* const start = m_text.data() + m_at;
  const char* const end = m_text.data() + m_text.size();
  const char* at = start + (*start == '-');
  const auto skipDigits = [&] {
    const char* const first = at;
    while (at < end && *at >= '0' && *at <= '9') ++at;
    return at > first;
  };

  m_kind = JsonToken::Double;
  // "Infinity" must be tried before "Inf", which would match its beginning and leave the rest as
  // stray text.
  for (const std::string_view word : {"NaN", "Infinity", "Inf"}) {
    if (at == end || *at <= '9') break;
    if (!std::string_view(at, end).starts_with(word)) continue;
    const double value = word == "NaN" ? std::numeric_limits<double>::quiet_NaN() : HUGE_VAL;
    m_fraction = *start == '-' ? -value : value;
    m_at = static_cast<size_t>(at + word.size() - m_text.data());
    return;
  }
  // Nothing but a point or an exponent may follow a leading zero. From 012 only the 0 is taken,
  // and the next call of Next reports the 1.
  if (at < end && *at == '0') {
    ++at;
  } else if (!skipDigits()) {
    throw Fault("Expected a value");
  }
  bool isWhole = true;
  if (at < end && *at == '.') {
    ++at;
    isWhole = false;
    if (!skipDigits()) throw Fault("Expected digits after the decimal point");
  }
  if (at < end && (*at == 'e' || *at == 'E')) {
    ++at;
    isWhole = false;
    if (at < end && (*at == '+' || *at == '-')) ++at;
    if (!skipDigits()) throw Fault("Expected digits in the exponent");
  }
  m_at = static_cast<size_t>(at - m_text.data());

  if (isWhole) {
    m_kind = JsonToken::Integer;
    // 9223372036854775808 does not fit into int64_t but does into uint64_t. It is marked as large:
    // Integer refuses it, while Number still gives its digits. A negative number gets no second
    // chance, since the unsigned parse accepts no minus sign.
    m_isLarge = std::from_chars(start, at, m_whole).ec != std::errc();
    uint64_t large;
    if (m_isLarge && std::from_chars(start, at, large).ec != std::errc()) throw Fault("Number out of range");
  } else if (std::from_chars(start, at, m_fraction).ec != std::errc()) {
    // from_chars reports numbers that are too large and too small with the same error. So 1e-400
    // becomes 0, keeping its sign, and 1e400 is refused.
    if (!IsNearlyZero({start, at})) throw Fault("Number out of range");
    m_fraction = *start == '-' ? -0.0 : 0.0;
  }
}

// Scalars keeps a reference to this object, which must therefore stay at its address.
JsonTokens::JsonTokens(std::string a_text) : m_text(std::move(a_text)), m_scalars(std::make_unique<Scalars>(*this)) {}
// Defined here because the unique_ptr can delete Scalars only where the class is complete.
JsonTokens::~JsonTokens() = default;

JsonError JsonTokens::Fault(const std::string& a_message) const {
  // Points to the start of the token, even if the scan failed further on.
  return {a_message, m_text, m_tokenStart};
}

void JsonTokens::SkipBlanks() {
  while (m_at < m_text.size()) {
    const char c = m_text[m_at];
    if (c != ' ' && c != '\n' && c != '\r' && c != '\t') break;
    ++m_at;
  }
  // Set even if there were no blanks. Next calls this again after a colon or comma, so that the
  // start excludes them; Number cuts its text from here.
  m_tokenStart = m_at;
}

bool JsonTokens::Next() {
  const JsonToken before = m_kind;
  SkipBlanks();
  // With no bracket open, the text is either at its beginning or past its single outermost value.
  // An empty text therefore gives false at once, without an error.
  if (m_inObject.empty()) {
    if (m_at == m_text.size()) {
      m_kind = JsonToken::None;
      return false;
    }
    if (before != JsonToken::None) throw Fault("Unexpected text after the end of the document");
    return ReadValue();
  }
  if (before == JsonToken::Name) {
    if (Peek() != ':') throw Fault("Expected a colon after the name");
    ++m_at;
    SkipBlanks();
    return ReadValue();
  }

  const bool inObject = m_inObject.back();
  // The closing bracket is looked for only before the comma. In [1,] the comma is taken and a
  // value is then required, so the trailing comma is an error.
  if (Peek() == (inObject ? '}' : ']')) return Close(inObject ? JsonToken::EndObject : JsonToken::EndArray);
  if (before != JsonToken::StartObject && before != JsonToken::StartArray) {
    if (Peek() != ',') throw Fault(inObject ? "Expected a comma or }" : "Expected a comma or ]");
    ++m_at;
    SkipBlanks();
  }
  if (!inObject) return ReadValue();
  if (Peek() != '"') throw Fault("Expected a name in quotes");
  m_scalars->Read();
  // The scan has set the kind to Text. Names do not pass through ReadScalar, so one that looks
  // like a date remains a name.
  m_kind = JsonToken::Name;
  return true;
}

bool JsonTokens::ReadValue() {
  switch (Peek()) {
    case '{':
      return Open(JsonToken::StartObject);
    case '[':
      return Open(JsonToken::StartArray);
    default:
      ReadScalar();
      return true;
  }
}

bool JsonTokens::Open(JsonToken a_kind) {
  if (m_inObject.size() == c_maxDepth) throw Fault("Nested too deeply");
  m_inObject.push_back(a_kind == JsonToken::StartObject);
  ++m_at;
  m_kind = a_kind;
  return true;
}

bool JsonTokens::Close(JsonToken a_kind) {
  m_inObject.pop_back();
  ++m_at;
  m_kind = a_kind;
  return true;
}

void JsonTokens::ReadScalar() {
  if (m_at == m_text.size()) throw Fault("Unexpected end of the text");
  const char first = Peek();
  if ((first >= '0' && first <= '9') || first == '-' || first == 'N' || first == 'I') return ReadNumber();
  m_scalars->Read();
  if (m_kind != JsonToken::Text) return;
  if (const std::optional<int64_t> date = ParseDate(m_string)) {
    // m_string keeps the original, which DateText returns.
    m_kind = JsonToken::Date;
    m_whole = *date;
  }
}

std::optional<int64_t> JsonTokens::ParseDate(std::string_view a_text) {
  constexpr std::string_view c_head = "/Date(", c_tail = ")/";
  if (!a_text.starts_with(c_head) || !a_text.ends_with(c_tail) || a_text.size() <= c_head.size() + c_tail.size())
    return std::nullopt;
  const char* end = a_text.data() + a_text.size() - c_tail.size();
  int64_t ms = 0;
  const auto [stop, error] = std::from_chars(a_text.data() + c_head.size(), end, ms);
  const bool isDate = ms >= -62'135'596'800'000 && ms < 253'402'300'800'000;  // the years 1 to 9999
  // The whole part between the brackets must be the number: "/Date(0)/" gives 0, while
  // "/Date(0+0100)/" stops at the plus and stays a plain text.
  return error == std::errc() && stop == end && isDate ? std::optional(ms) : std::nullopt;
}

void JsonTokens::Skip() {
  if (m_kind == JsonToken::Name) Next();
  if (m_kind != JsonToken::StartObject && m_kind != JsonToken::StartArray) return;
  // The bracket just opened is included in the depth, so the loop ends when that very bracket is
  // closed. The closing bracket is then the current token, and Next goes on behind the skipped
  // value.
  const size_t depth = m_inObject.size();
  while (m_inObject.size() >= depth) {
    if (!Next()) throw Fault("Unexpected end of the text");
  }
}

void JsonTokens::Expect(JsonToken a_kind) const {
  if (m_kind != a_kind) throw Fault(fmt::format("Expected {}, found {}", NameOf(a_kind), NameOf(m_kind)));
}

const std::string& JsonTokens::Name() const {
  Expect(JsonToken::Name);
  return m_string;
}
// A string in the form of a date has the kind Date and is refused here; DateText returns it.
const std::string& JsonTokens::Text() const {
  Expect(JsonToken::Text);
  return m_string;
}
int64_t JsonTokens::Integer() const {
  Expect(JsonToken::Integer);
  if (m_isLarge) throw Fault("Number out of range");
  return m_whole;
}
// Gives the digits as written, so 2.50 keeps its last zero and large integers lose nothing. The
// view points into the text of this object.
std::string_view JsonTokens::Number() const {
  if (m_kind != JsonToken::Double) Expect(JsonToken::Integer);
  return std::string_view(m_text).substr(m_tokenStart, m_at - m_tokenStart);
}
// Does not accept whole numbers: 5 is an Integer, 5.0 a Double.
double JsonTokens::Double() const {
  Expect(JsonToken::Double);
  return m_fraction;
}
bool JsonTokens::Bool() const {
  Expect(JsonToken::Bool);
  return m_whole != 0;
}
int64_t JsonTokens::DateMs() const {
  Expect(JsonToken::Date);
  return m_whole;
}
const std::string& JsonTokens::DateText() const {
  Expect(JsonToken::Date);
  return m_string;
}

}  // namespace qorv
