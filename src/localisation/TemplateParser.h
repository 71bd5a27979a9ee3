// Parses the mark-up of localised texts, such as "#2:$NAME$ has %t$NUM$ {coin[1]|coins}", into a tree that Grammar
// evaluates. Syntax errors are recorded and do not stop the parser.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace qorv::TemplateParsing {

// If several tokens match, the longest one is used; of several with the same length, the first in this list.
enum class TokenType : int32_t {
  None,
  Undetermined,
  // Rules:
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
  // Tokens:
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
  WHITESPACE,  // may be empty
};

const char* NameOf(TokenType a_type);

// Positions are in bytes. text refers to the parsed text.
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

  // Returns the next token. Until Scan is called, further calls return the same token, even if other types are
  // expected, unless none of the expected types matched.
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

  // Returns the child of that type with that index among the children of the type, or null.
  const ParseNode* Find(TokenType a_type, size_t a_index = 0) const;
  std::string_view TextOf(TokenType a_type) const;  // empty if there is no such child
};

struct ParseError {
  static constexpr int32_t c_noAlternative = 2;
  static constexpr int32_t c_otherToken = 4097;

  std::string message;
  int32_t code = 0;
  // In UTF-16 code units. Lines and columns start at 1. The column is 0 at the end of a line and of the text.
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
  // The tree refers to a_input, which must outlive it.
  ParseTree Parse(std::string_view a_input);

 private:
  void ParseTop(ParseNode& a_parent);
  void ParseIndex(ParseNode& a_parent);
  void ParseOptionBlock(ParseNode& a_parent);
  void ParseOption(ParseNode& a_parent);
  void ParseFormatNumber(ParseNode& a_parent);
  void ParseTokens(ParseNode& a_parent, TokenType a_rule, std::initializer_list<TokenType> a_tokens);

  // Returns false and records an error if the next token is of another type. The rule ends then.
  bool Take(ParseNode& a_node, TokenType a_type);
  bool IsNext(TokenType a_type) { return m_scanner.LookAhead({a_type}).Type == a_type; }
  void AddError(const Token& a_token, int32_t a_code, const std::string& a_expected);

  Scanner m_scanner;
  std::string_view m_input;
  std::vector<ParseError> m_errors;
};

}  // namespace qorv::TemplateParsing
