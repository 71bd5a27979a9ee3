// The small language of localised texts: "#2:$NAME$ has %t$NUM$ {coin[1]|coins}". The parser cuts a text into a tree
// that Grammar evaluates. Nothing stops it: what does not fit is noted, and the rest is read on.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace qorv::TemplateParsing {

// Of several that fit the longest counts, between equal ones the first of this list.
enum class TokenType : int32_t {
  None,
  Undetermined,
  // rules
  Start,
  Top,
  Index,
  OptionBlock,
  Option,
  ParamBlock,
  FormatNumber,
  EscapeTags,
  BasicText,
  TagsAsText,
  // pieces of text
  INDEX,               // #2:
  OPTION_BLOCK_START,  // {text
  OPTION_BLOCK_END,    // }
  OPTION_SET,          // the text of a further option
  OPTION_PARAM_BLOCK,  // [1m]
  OPTION_PARAM_SEP,    // |
  PARAMETER,           // $NAME$
  FORMAT,              // %t05.2
  ESCAPE,              // a backslash
  TAGS,                // one of # $ & { } %
  NOT_TAGS,
  END_OF_TEXT,
  WHITESPACE,  // also none
};

const char* NameOf(TokenType a_type);

// Places count bytes; the text lies in the one that was parsed.
struct Token {
  TokenType Type = TokenType::Undetermined;
  size_t startpos = 0;
  size_t endpos = 0;
  std::string_view text = {};

  std::string ToString() const;
};

class Scanner {
 public:
  void Init(std::string_view a_input);

  // The token found stays in force until it is scanned, whatever is expected by then.
  Token LookAhead(std::initializer_list<TokenType> a_expectedtokens);
  Token Scan(std::initializer_list<TokenType> a_expectedtokens);

 private:
  std::string_view m_input;
  size_t m_startPos = 0;
  std::optional<Token> m_lookAheadToken;
};

struct ParseNode {
  Token token;
  std::vector<ParseNode> nodes = {};

  // The child of that kind with that place among them; may be none.
  const ParseNode* Find(TokenType a_type, size_t a_index = 0) const;
  std::string_view TextOf(TokenType a_type) const;  // empty without such a child
};

struct ParseError {
  static constexpr int32_t c_noAlternative = 2;
  static constexpr int32_t c_otherToken = 4097;

  std::string message;
  int32_t code = 0;
  // In characters; line and column count from 1. The column is 0 at the end of the text.
  int32_t line = 0;
  int32_t col = 0;
  int32_t pos = 0;
};

struct ParseTree {
  ParseNode start;
  std::vector<ParseError> Errors;

  std::string PrintTree() const;
};

class Parser {
 public:
  // The tree is valid as long as the text.
  ParseTree Parse(std::string_view a_input);

 private:
  void ParseTop(ParseNode& a_parent);
  void ParseIndex(ParseNode& a_parent);
  void ParseOptionBlock(ParseNode& a_parent);
  void ParseOption(ParseNode& a_parent);
  void ParseFormatNumber(ParseNode& a_parent);
  void ParseTokens(ParseNode& a_parent, TokenType a_rule, std::initializer_list<TokenType> a_tokens);

  // False, with an error, when something else stands there: the rule ends then.
  bool Take(ParseNode& a_node, TokenType a_type);
  bool IsNext(TokenType a_type) { return m_scanner.LookAhead({a_type}).Type == a_type; }
  void AddError(const Token& a_token, int32_t a_code, const std::string& a_expected);

  Scanner m_scanner;
  std::string_view m_input;
  std::vector<ParseError> m_errors;
};

}  // namespace qorv::TemplateParsing
