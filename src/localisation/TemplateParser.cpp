#include "localisation/TemplateParser.h"

#include <algorithm>

#include "foundation/text/Letters.h"
#include "foundation/text/Utf16.h"

namespace qorv::TemplateParsing {
namespace {

constexpr std::string_view c_tags = "#$&{}%";
constexpr std::string_view c_brackets = "[]{}|";
constexpr std::string_view c_digits = "0123456789";

// Return the end of the characters from a_from on that are in a_set (Run) or not in a_set (RunWithout).
size_t Run(std::string_view a_text, size_t a_from, std::string_view a_set) {
  return std::min(a_text.find_first_not_of(a_set, a_from), a_text.size());
}
size_t RunWithout(std::string_view a_text, size_t a_from, std::string_view a_set) {
  return std::min(a_text.find_first_of(a_set, a_from), a_text.size());
}

bool Has(std::string_view a_text, size_t a_place, char a_character) {
  return a_place < a_text.size() && a_text[a_place] == a_character;
}

bool HasWhiteSpace(std::string_view a_text) {
  while (!a_text.empty()) {
    if (IsWhiteSpace(TakeCharacter(a_text))) return true;
  }
  return false;
}

constexpr size_t c_none = std::string_view::npos;

// EscapeTags appends U+FEFF to special characters in players' texts, so that they are not parsed as mark-up.
bool IsPlainSign(std::string_view a_text) {
  return !a_text.empty() && (a_text[0] == '\\' || c_tags.find(a_text[0]) != c_tags.npos) &&
         a_text.substr(1).starts_with("\ufeff");
}

// Returns the length in bytes of the token of that type at the start of the text, or c_none if there is none.
size_t Match(TokenType a_type, std::string_view a_text) {
  const auto begins = [&](char a_character) { return Has(a_text, 0, a_character); };
  const auto one = [&](char a_character) { return begins(a_character) ? 1 : c_none; };
  const auto some = [](size_t a_end, size_t a_least) { return a_end > a_least ? a_end : c_none; };
  // Requires at least one character before a_last.
  const auto ending = [&](size_t a_end, char a_last) {
    return a_end > 1 && Has(a_text, a_end, a_last) ? a_end + 1 : c_none;
  };

  if (IsPlainSign(a_text)) return a_type == TokenType::TAGS ? 1 : c_none;
  switch (a_type) {
    case TokenType::INDEX:
      return begins('#') ? ending(Run(a_text, 1, c_digits), ':') : c_none;
    case TokenType::OPTION_BLOCK_START:
      return begins('{') ? some(RunWithout(a_text, 1, c_brackets), 1) : c_none;
    case TokenType::OPTION_BLOCK_END:
      return one('}');
    case TokenType::OPTION_SET:
      return some(RunWithout(a_text, 0, c_brackets), 0);
    case TokenType::OPTION_PARAM_BLOCK:
      return begins('[') ? ending(Run(a_text, 1, "!mfipvns1E-"), ']') : c_none;
    case TokenType::OPTION_PARAM_SEP:
      return one('|');
    case TokenType::PARAMETER: {
      const size_t length = begins('$') ? ending(RunWithout(a_text, 1, c_tags), '$') : c_none;
      return length != c_none && !HasWhiteSpace(a_text.substr(1, length - 2)) ? length : c_none;
    }
    case TokenType::FORMAT: {
      const size_t flags = begins('%') ? Run(a_text, 1, "-+0taz") : 1;
      if (flags == 1) return c_none;
      const size_t width = Run(a_text, flags, c_digits);
      return Has(a_text, width, '.') ? Run(a_text, width + 1, c_digits) : width;
    }
    case TokenType::ESCAPE:
      return one('\\');
    case TokenType::TAGS:
      return !a_text.empty() && c_tags.find(a_text[0]) != c_tags.npos ? 1 : c_none;
    case TokenType::NOT_TAGS:
      return some(RunWithout(a_text, 0, "#$&{}%\\"), 0);
    case TokenType::END_OF_TEXT:
      return a_text.empty() ? 0 : c_none;
    case TokenType::WHITESPACE:
      return a_text.size() - TrimStart(a_text).size();
    default:
      return c_none;
  }
}

void Print(const ParseNode& a_node, size_t a_depth, std::string& a_text) {
  a_text += std::string(2 * a_depth, ' ');
  const bool isRule = a_node.token.Type >= TokenType::Start && a_node.token.Type <= TokenType::TagsAsText;
  a_text += (isRule ? NameOf(a_node.token.Type) : a_node.token.ToString()) + "\n";
  for (const ParseNode& node : a_node.nodes) Print(node, a_depth + 1, a_text);
}

}  // namespace

const char* NameOf(TokenType a_type) {
  static constexpr const char* names[] = {"_NONE_",
                                          "_UNDETERMINED_",
                                          "Start",
                                          "Top",
                                          "Index",
                                          "OptionBlock",
                                          "Option",
                                          "ParamBlock",
                                          "FormatNumber",
                                          "EscapeTags",
                                          "BasicText",
                                          "TagsAsText",
                                          "INDEX",
                                          "OPTION_BLOCK_START",
                                          "OPTION_BLOCK_END",
                                          "OPTION_SET",
                                          "OPTION_PARAM_BLOCK",
                                          "OPTION_PARAM_SEP",
                                          "PARAMETER",
                                          "FORMAT",
                                          "ESCAPE",
                                          "TAGS",
                                          "NOT_TAGS",
                                          "EOF",
                                          "WHITESPACE"};
  return names[static_cast<size_t>(a_type)];
}

std::string Token::ToString() const {
  return NameOf(Type) + (" '" + std::string(text) + "'");
}

void Scanner::Init(std::string_view a_input) {
  m_input = a_input;
  m_startPos = 0;
  m_lookAheadToken.reset();
}

Token Scanner::LookAhead(std::initializer_list<TokenType> a_expectedtokens) {
  if (m_lookAheadToken && m_lookAheadToken->Type != TokenType::Undetermined) return *m_lookAheadToken;
  const std::string_view rest = m_input.substr(m_startPos);
  Token token{.startpos = m_startPos, .endpos = m_startPos};
  for (const TokenType type : a_expectedtokens) {
    const size_t length = Match(type, rest);
    if (length == c_none) continue;
    const bool isBetter = token.Type == TokenType::Undetermined || length > token.text.size() ||
                          (length == token.text.size() && type < token.Type);
    if (isBetter) token = {type, m_startPos, m_startPos + length, rest.substr(0, length)};
  }
  if (token.Type == TokenType::Undetermined) {
    std::string_view behind = rest;
    if (!rest.empty()) TakeCharacter(behind);
    token.text = rest.empty() ? "EOF" : rest.substr(0, rest.size() - behind.size());
  }
  m_lookAheadToken = token;
  return token;
}

Token Scanner::Scan(std::initializer_list<TokenType> a_expectedtokens) {
  const Token token = LookAhead(a_expectedtokens);
  m_lookAheadToken.reset();
  m_startPos = token.endpos;
  return token;
}

const ParseNode* ParseNode::Find(TokenType a_type, size_t a_index) const {
  for (const ParseNode& node : nodes) {
    if (node.token.Type == a_type && a_index-- == 0) return &node;
  }
  return nullptr;
}

std::string_view ParseNode::TextOf(TokenType a_type) const {
  const ParseNode* found = Find(a_type);
  return found ? found->token.text : std::string_view();
}

std::string ParseTree::PrintTree() const {
  std::string text = "ParseTree\n";
  Print(start, 1, text);
  return text;
}

ParseTree Parser::Parse(std::string_view a_input) {
  m_input = a_input;
  m_scanner.Init(a_input);
  m_errors.clear();
  ParseNode start{{.Type = TokenType::Start}};
  do {
    ParseTop(start);
  } while (m_scanner
               .LookAhead({TokenType::INDEX, TokenType::OPTION_BLOCK_START, TokenType::FORMAT, TokenType::PARAMETER,
                           TokenType::ESCAPE, TokenType::TAGS, TokenType::NOT_TAGS})
               .Type != TokenType::Undetermined);
  Take(start, TokenType::END_OF_TEXT);
  return {std::move(start), std::move(m_errors)};
}

void Parser::ParseTop(ParseNode& a_parent) {
  ParseNode& node = a_parent.nodes.emplace_back(ParseNode{{.Type = TokenType::Top}});
  const Token next =
      m_scanner.LookAhead({TokenType::INDEX, TokenType::OPTION_BLOCK_START, TokenType::FORMAT, TokenType::PARAMETER,
                           TokenType::ESCAPE, TokenType::TAGS, TokenType::NOT_TAGS});
  switch (next.Type) {
    case TokenType::INDEX:
      return ParseIndex(node);
    case TokenType::OPTION_BLOCK_START:
      return ParseOptionBlock(node);
    case TokenType::PARAMETER:
      return ParseTokens(node, TokenType::ParamBlock, {TokenType::PARAMETER});
    case TokenType::FORMAT:
      return ParseFormatNumber(node);
    case TokenType::ESCAPE:
      return ParseTokens(node, TokenType::EscapeTags, {TokenType::ESCAPE, TokenType::TAGS});
    case TokenType::TAGS:
      return ParseTokens(node, TokenType::TagsAsText, {TokenType::TAGS});
    case TokenType::NOT_TAGS:
      return ParseTokens(node, TokenType::BasicText, {TokenType::NOT_TAGS});
    default:
      AddError(next, ParseError::c_noAlternative, "");
  }
}

void Parser::ParseIndex(ParseNode& a_parent) {
  ParseNode& node = a_parent.nodes.emplace_back(ParseNode{{.Type = TokenType::Index}});
  if (!Take(node, TokenType::INDEX)) return;
  const Token next = m_scanner.LookAhead({TokenType::OPTION_BLOCK_START, TokenType::FORMAT, TokenType::PARAMETER});
  switch (next.Type) {
    case TokenType::FORMAT:
      return ParseFormatNumber(node);
    case TokenType::PARAMETER:
      return ParseTokens(node, TokenType::ParamBlock, {TokenType::PARAMETER});
    case TokenType::OPTION_BLOCK_START:
      return ParseOptionBlock(node);
    default:
      AddError(next, ParseError::c_noAlternative, "");
  }
}

void Parser::ParseOptionBlock(ParseNode& a_parent) {
  ParseNode& node = a_parent.nodes.emplace_back(ParseNode{{.Type = TokenType::OptionBlock}});
  if (!Take(node, TokenType::OPTION_BLOCK_START) || !Take(node, TokenType::WHITESPACE)) return;
  if (IsNext(TokenType::OPTION_PARAM_BLOCK) && !Take(node, TokenType::OPTION_PARAM_BLOCK)) return;
  if (!Take(node, TokenType::WHITESPACE)) return;
  while (IsNext(TokenType::OPTION_PARAM_SEP)) {
    if (!Take(node, TokenType::OPTION_PARAM_SEP) || !Take(node, TokenType::WHITESPACE)) return;
    ParseOption(node);
    if (!Take(node, TokenType::WHITESPACE)) return;
  }
  if (Take(node, TokenType::WHITESPACE)) Take(node, TokenType::OPTION_BLOCK_END);
}

void Parser::ParseOption(ParseNode& a_parent) {
  ParseNode& node = a_parent.nodes.emplace_back(ParseNode{{.Type = TokenType::Option}});
  if (Take(node, TokenType::OPTION_SET) && IsNext(TokenType::OPTION_PARAM_BLOCK)) {
    Take(node, TokenType::OPTION_PARAM_BLOCK);
  }
}

void Parser::ParseFormatNumber(ParseNode& a_parent) {
  ParseNode& node = a_parent.nodes.emplace_back(ParseNode{{.Type = TokenType::FormatNumber}});
  if (Take(node, TokenType::FORMAT)) ParseTokens(node, TokenType::ParamBlock, {TokenType::PARAMETER});
}

void Parser::ParseTokens(ParseNode& a_parent, TokenType a_rule, std::initializer_list<TokenType> a_tokens) {
  ParseNode& node = a_parent.nodes.emplace_back(ParseNode{{.Type = a_rule}});
  for (const TokenType type : a_tokens) {
    if (!Take(node, type)) return;
  }
}

bool Parser::Take(ParseNode& a_node, TokenType a_type) {
  const Token token = m_scanner.Scan({a_type});
  a_node.nodes.push_back({token});
  if (token.Type == a_type) return true;
  AddError(token, ParseError::c_otherToken, std::string(" Expected ") + NameOf(a_type));
  return false;
}

void Parser::AddError(const Token& a_token, int32_t a_code, const std::string& a_expected) {
  std::string text(a_token.text);
  std::erase(text, '\n');
  const std::string_view before = m_input.substr(0, a_token.startpos);
  const size_t lineStart = before.rfind('\n') + 1;  // 0 in the first line
  const bool hasNoColumn = a_token.startpos == m_input.size() || m_input[a_token.startpos] == '\n';
  m_errors.push_back({.message = "Unexpected token '" + text + "' found." + a_expected,
                      .code = a_code,
                      .line = static_cast<int32_t>(std::ranges::count(before, '\n')) + 1,
                      .col = hasNoColumn ? 0 : static_cast<int32_t>(Utf16Length(before.substr(lineStart))) + 1,
                      .pos = static_cast<int32_t>(Utf16Length(before))});
}

}  // namespace qorv::TemplateParsing
