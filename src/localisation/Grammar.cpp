/*
 * Turns a text with mark-up into the final string in two passes. Parse walks the syntax tree, and
 * the Eval methods deliver plain text and argument values, while a block of options only leaves a
 * numbered placeholder. AssembleFinalString then chooses an option for each block and puts it in
 * the place of its placeholder. Inserted values and options go through SubParse, which can run a
 * nested Grammar on the same Data. Arguments, option blocks and the length budget are thus shared,
 * while the current index and number format are not.
 */
#include "localisation/Grammar.h"

#include <algorithm>
#include <charconv>
#include <limits>

#include "foundation/text/Letters.h"
#include "foundation/text/Utf16.h"
#include "localisation/MadlibBlock.h"
#include "localisation/TemplateParser.h"

namespace qorv {

using TemplateParsing::TokenType;

namespace {

// Limits for the width and precision of numbers. Names and messages of other players are parsed as well, and must not
// cause huge allocations.
constexpr int32_t c_widest = 255;
constexpr int32_t c_mostPrecise = 99;
constexpr size_t c_mostInserted = 30'000;  // characters that arguments and options may add to a text

// Removes the given characters from both ends, so "#2:" without "#:" is "2". The result is a view
// into a_text and must not outlive it.
std::string_view Strip(std::string_view a_text, std::string_view a_characters) {
  const size_t first = a_text.find_first_not_of(a_characters);
  if (first == a_text.npos) return {};
  return a_text.substr(first, a_text.find_last_not_of(a_characters) - first + 1);
}

// Parses digits. Returns a_largest for larger numbers.
int32_t ReadNumber(std::string_view a_digits, int32_t a_largest) {
  // Stays 0 if there are no digits, because from_chars does not change the number when it fails.
  int32_t number = 0;
  const auto read = std::from_chars(a_digits.data(), a_digits.data() + a_digits.size(), number);
  return read.ec == std::errc::result_out_of_range ? a_largest : std::min(number, a_largest);
}

std::string SelectorOf(const TemplateParsing::ParseNode& a_node) {
  return std::string(Trim(Strip(a_node.TextOf(TokenType::OPTION_PARAM_BLOCK), "[]")));
}

}  // namespace

Grammar::Grammar() : Grammar(std::make_shared<Data>(), 1) {}

Grammar::Grammar(std::shared_ptr<Data> a_data, int32_t a_depth) : m_data(std::move(a_data)), m_depth(a_depth) {}

// Arguments stay in place from one Parse to the next until they are cleared here. Parse itself
// resets only the options and the length budget.
void Grammar::ClearParams() {
  m_data->m_paramList.clear();
}

void Grammar::AddMadlibArg(std::string_view a_preKey, const MadlibArg& a_argument) {
  std::string key(a_preKey);
  if (!key.empty()) key += '_';
  key += a_argument.Token();
  // A second argument with the same key replaces the first.
  m_data->m_paramList.insert_or_assign(std::move(key), Parameter{a_argument.GetOptionBlock(), a_argument.Clone()});
}

std::string Grammar::Parse(std::string_view a_str) {
  // Only the outermost text resets the shared state. A nested Parse runs while the outer one is
  // still collecting options, and would delete them.
  if (m_depth == 1) {
    m_data->m_paramOptions.clear();
    m_data->m_allOptions.clear();
    m_data->m_inserted = 0;
  }
  m_finalString.clear();
  const TemplateParsing::ParseTree tree = TemplateParsing::Parser().Parse(a_str);
  for (const Node& top : tree.start.nodes) {
    if (top.token.Type != TokenType::Top) break;
    const Text value = EvalTop(top);
    // A syntax error ends the evaluation, but the text up to that point is kept and still
    // assembled.
    if (!value) break;
    m_finalString += *value;
  }
  AssembleFinalString();
  return std::string(Trim(std::string_view(m_finalString)));
}

bool Grammar::ReserveLength(size_t a_size) const {
  const bool isFirst = m_data->m_inserted == 0;  // the first insertion may have any length
  // With 29,990 characters used, 10 more fit but 20 do not. A refused insertion is not counted, so
  // a shorter one may still fit later.
  if (!isFirst && m_data->m_inserted + a_size > c_mostInserted) return false;
  m_data->m_inserted += a_size;
  return true;
}

std::string Grammar::SubParse(std::string_view a_str) const {
  if (!ReserveLength(a_str.size())) return "";
  // At the greatest depth the mark-up is inserted as it stands, which also ends the recursion for
  // arguments that contain themselves. A text without any special character needs no parser.
  if (m_depth >= MAX_DEPTH || a_str.find_first_of("#$&{}\\%") == a_str.npos) return std::string(Trim(a_str));
  // The nested Parse assembles its own placeholders before it returns. Its blocks therefore see
  // only the arguments evaluated so far, not those that follow in the outer text.
  return Grammar(m_data, m_depth + 1).Parse(a_str);
}

Grammar::Text Grammar::EvalTop(const Node& a_node) {
  if (a_node.nodes.empty()) return std::nullopt;
  const Node& child = a_node.nodes.front();
  switch (child.token.Type) {
    case TokenType::Index:
      return EvalIndex(child);
    case TokenType::EscapeTags:
    case TokenType::TagsAsText: {
      const Node* tag = child.Find(TokenType::TAGS);
      return tag ? Text(tag->token.text) : std::nullopt;
    }
    case TokenType::BasicText:
      return std::string(child.TextOf(TokenType::NOT_TAGS));
    default:
      // Passes the node itself and not its child, because EvalArgumentOrBlock looks for the block
      // or argument below the node it receives.
      return EvalArgumentOrBlock(a_node);
  }
}

Grammar::Text Grammar::EvalIndex(const Node& a_node) {
  m_currentIndex = ReadNumber(Strip(a_node.TextOf(TokenType::INDEX), "#:"), std::numeric_limits<int32_t>::max());
  Text value = EvalArgumentOrBlock(a_node);
  // An index applies only to the element that it precedes. What follows without an index belongs
  // to index 1 again.
  m_currentIndex = 1;
  return value;
}

Grammar::Text Grammar::EvalArgumentOrBlock(const Node& a_node) {
  if (const Node* block = a_node.Find(TokenType::OptionBlock)) return EvalOptionBlock(*block);
  if (const Node* format = a_node.Find(TokenType::FormatNumber)) return EvalFormatNumber(*format);
  if (const Node* argument = a_node.Find(TokenType::ParamBlock)) return EvalParamBlock(*argument);
  return std::nullopt;
}

std::string Grammar::EvalParamBlock(const Node& a_node) {
  const std::string_view name = Strip(a_node.TextOf(TokenType::PARAMETER), "$");
  const auto found = m_data->m_paramList.find(name);
  // An unknown argument appears as its name without the dollar signs.
  if (found == m_data->m_paramList.end()) return std::string(name);
  const Parameter& parameter = found->second;
  // A later argument with the same index overwrites the entry, but one without options leaves the
  // earlier entry in force.
  if (!parameter.m_options.empty()) m_data->m_paramOptions[m_currentIndex] = parameter.m_options;
  return SubParse(parameter.m_value->Format(m_formatData.flags, m_formatData.width, m_formatData.precision));
}

std::string Grammar::EvalFormatNumber(const Node& a_node) {
  // For "%08.3" the flags are "0", the width is 8 and the precision is 3. For "%+5" there is no
  // point, so the precision keeps its default of 2.
  const std::string_view text = a_node.TextOf(TokenType::FORMAT).substr(1);
  const size_t flags = std::min(text.find_first_not_of("-+0taz"), text.size());
  const size_t point = std::min(text.find('.'), text.size());
  m_formatData.flags = text.substr(0, flags);
  if (point > flags) m_formatData.width = ReadNumber(text.substr(flags, point - flags), c_widest);
  if (point + 1 < text.size()) m_formatData.precision = ReadNumber(text.substr(point + 1), c_mostPrecise);
  std::string value = EvalParamBlock(*a_node.Find(TokenType::ParamBlock));
  // Without the reset, the format would also apply to the following arguments.
  m_formatData = Format();
  return value;
}

std::string Grammar::EvalOptionBlock(const Node& a_node) {
  std::vector<OptionData> options;
  // The first option is part of the block's start token, the others are nodes of their own. All
  // are evaluated, even those not shown later, so arguments inside them also record their options
  // and use up the length budget.
  options.push_back({SubParse(Strip(a_node.TextOf(TokenType::OPTION_BLOCK_START), "{")), SelectorOf(a_node)});
  for (const Node& node : a_node.nodes) {
    if (node.token.Type != TokenType::Option) continue;
    options.push_back({SubParse(node.TextOf(TokenType::OPTION_SET)), SelectorOf(node)});
  }
  // The option can only be chosen once the whole text has been evaluated, because a later argument may determine it.
  m_data->m_allOptions.push_back({std::move(options), m_currentIndex});
  return "$" + std::to_string(m_data->m_allOptions.size() - 1) + "$";
}

void Grammar::AssembleFinalString() {
  for (size_t i = 0; i < m_data->m_allOptions.size(); ++i) {
    const OptionData* chosen = Choose(m_data->m_allOptions[i]);
    Replace(i, chosen ? std::string_view(chosen->m_optionText) : std::string_view());
  }
  // Comes after the options are inserted, so that a backslash followed by "n" inside an option
  // also becomes a line break.
  for (size_t at = 0; (at = m_finalString.find("\\n", at)) != m_finalString.npos; ++at) {
    m_finalString.replace(at, 2, "\n");
  }
}

// Gives each option a point for every selector character that is asked for and takes one away for
// every other; '!' reverses the test for the next character. If "ab" is asked for, "a" scores 1,
// "ab" scores 2 and "!a" scores -1. An option without a selector is the default with a score of 0.
// Returns null if nothing reaches 0, and the block then disappears.
const Grammar::OptionData* Grammar::Choose(const OptionBlock& a_block) const {
  const auto found = m_data->m_paramOptions.find(a_block.m_associatedIndex);
  const std::string_view asked = found == m_data->m_paramOptions.end() ? std::string_view() : found->second;
  const OptionData* chosen = nullptr;
  int best = -1;
  for (const OptionData& option : a_block.m_optionList) {
    const std::string& selector = option.m_optionParams;
    if (best <= 0 && selector.empty()) {
      chosen = &option;
      best = 0;
    }
    int total = 0;
    for (size_t i = 0; i < selector.size(); ++i) {
      const bool isNegated = selector[i] == '!';
      if (isNegated && ++i == selector.size()) break;
      const bool isAsked = asked.find(selector[i]) != asked.npos;
      total += isAsked != isNegated ? 1 : -1;
      // The score is compared after each character, so the best beginning of a selector counts:
      // with "ab" asked for, "ac" keeps the 1 it has after "a". On a tie the later option wins.
      if (total < 0 || total < best) continue;
      chosen = &option;
      best = total;
    }
  }
  return chosen;
}

void Grammar::Replace(size_t a_optionNumber, std::string_view a_optionText) {
  std::string place = "$" + std::to_string(a_optionNumber) + "$";
  size_t at = m_finalString.find(place);
  if (at == m_finalString.npos) return;
  if (a_optionText.empty() && at > 0) {
    // If an empty option is between two spaces, remove one of them.
    size_t start = at - 1;
    while (start > 0 && (static_cast<unsigned char>(m_finalString[start]) & 0xC0) == 0x80) --start;
    const std::string before = m_finalString.substr(start, at - start);
    // In "a $0$ b" the placeholder grows to include the space behind it, which leaves "a b". The
    // preceding character is taken whole, since white space can take several bytes in UTF-8.
    if (IsWhiteSpace(before) && m_finalString.compare(at + place.size(), before.size(), before) == 0) place += before;
  }
  std::string text;
  size_t from = 0;
  for (; at != m_finalString.npos; at = m_finalString.find(place, from)) {
    text.append(m_finalString, from, at - from);
    // If the budget is used up, the placeholder is still removed, but nothing takes its place.
    if (ReserveLength(a_optionText.size())) text += a_optionText;
    from = at + place.size();
  }
  m_finalString = text.append(m_finalString, from);
}

}  // namespace qorv
