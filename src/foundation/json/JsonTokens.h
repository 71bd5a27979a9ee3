// A forward-only reader that returns a JSON text token by token, without building a tree. Used for large documents such
// as the player's data, and by Json::Parse. It never converts: 2 is a whole number and 2.0 a fraction, and reading one
// as the other throws JsonError.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/json/JsonError.h"

namespace qorv {

enum class JsonToken : uint8_t {
  None,  // before the first token and after the last
  StartObject,
  EndObject,
  StartArray,
  EndArray,
  Name,
  Integer,
  Double,  // a number with a decimal point or an exponent, NaN, Infinity, -Infinity
  Text,
  Bool,
  Date,  // a string of the form "/Date(milliseconds)/"; other dates are of kind Text
  Null,
};

class JsonTokens {
 public:
  static constexpr size_t c_maxDepth = 256;

  explicit JsonTokens(std::string a_text);
  ~JsonTokens();
  JsonTokens(const JsonTokens&) = delete;
  JsonTokens& operator=(const JsonTokens&) = delete;

  // Moves to the next token. Returns false at the end of the document.
  bool Next();
  // Moves from the start of an object or array to its end token, or from a name to the end of its value. Does nothing
  // at other tokens.
  void Skip();

  JsonToken Kind() const { return m_kind; }

  // The value of the current token. Throw JsonError if the token is of another kind.
  const std::string& Name() const;
  const std::string& Text() const;
  int64_t Integer() const;
  double Double() const;
  // The source text of a whole number or a fraction; whole numbers may be up to 2^64 - 1.
  std::string_view Number() const;
  bool Bool() const;
  int64_t DateMs() const;  // milliseconds since 1970-01-01 UTC
  const std::string& DateText() const;

  // Returns the milliseconds in a text of the form "/Date(milliseconds)/", or nullopt.
  static std::optional<int64_t> ParseDate(std::string_view a_text);

  // Returns an error with the position of the current token, for readers that reject its value.
  JsonError Fault(const std::string& a_message) const;

 private:
  class Scalars;

  char Peek() const { return m_at < m_text.size() ? m_text[m_at] : '\0'; }
  void SkipBlanks();
  bool ReadValue();
  bool Open(JsonToken a_kind);
  bool Close(JsonToken a_kind);
  void ReadScalar();
  void ReadNumber();
  void Expect(JsonToken a_kind) const;

  std::string m_text;
  size_t m_at = 0;  // end of the current token
  size_t m_tokenStart = 0;
  std::vector<bool> m_inObject;  // one element for each open object (true) or array (false)
  std::unique_ptr<Scalars> m_scalars;

  JsonToken m_kind = JsonToken::None;
  std::string m_string;
  int64_t m_whole = 0;     // a whole number, a date or a bool
  bool m_isLarge = false;  // a whole number above 2^63 - 1
  double m_fraction = 0;
};

}  // namespace qorv
