/*
 * Searches text with PCRE2 and returns matches as views into it, so the text must outlive them.
 * The constructor compiles the pattern once and keeps its source and options. Find leads to Run,
 * which makes a fast attempt with a limit per start position. If that limit is hit, RunCounted
 * recompiles the pattern with callouts and repeats the search under one count for the whole text.
 * Split is a loop over Find.
 */
#include "foundation/patterns/Pattern.h"

// Must stand before the include of pcre2.h, which maps its generic names to the 8-bit functions
// and types. The header of this class forward-declares the same types with the suffix _8.
#define PCRE2_CODE_UNIT_WIDTH 8
#include <pcre2.h>

#include <algorithm>
#include <string>

#include "foundation/logging/Log.h"
#include "foundation/text/Utf16.h"

namespace qorv {
namespace {

// The limit for the steps of one search, whatever the length of the text. Takes about 50 ms.
constexpr uint32_t c_mostSteps = 1'000'000;

struct Free {
  void operator()(pcre2_code* a_code) const { pcre2_code_free(a_code); }
  void operator()(pcre2_match_data* a_data) const { pcre2_match_data_free(a_data); }
  void operator()(pcre2_match_context* a_context) const { pcre2_match_context_free(a_context); }
};
using Code = std::unique_ptr<pcre2_code, Free>;
using Context = std::unique_ptr<pcre2_match_context, Free>;

Code Compile(std::string_view a_pattern, uint32_t a_options) {
  int error = 0;
  size_t place = 0;
  Code code(pcre2_compile(reinterpret_cast<PCRE2_SPTR>(a_pattern.data()), a_pattern.size(), a_options, &error, &place,
                          nullptr));
  if (code) return code;
  PCRE2_UCHAR message[200];
  pcre2_get_error_message(error, message, sizeof message);
  throw PatternError("Invalid pattern: \"" + std::string(a_pattern) + "\": " + reinterpret_cast<char*>(message) +
                     " at " + std::to_string(place) + ".");
}

int RunCode(const pcre2_code* a_code, std::string_view a_text, size_t a_from, uint32_t a_options,
            pcre2_match_data* a_data, pcre2_match_context* a_context) {
  return pcre2_match(a_code, reinterpret_cast<PCRE2_SPTR>(a_text.data()), a_text.size(), a_from, a_options, a_data,
                     a_context);
}

}  // namespace

// PCRE2_MATCH_INVALID_UTF lets a search work on text with broken UTF-8, where it would otherwise
// end with an error.
Pattern::Pattern(std::string_view a_pattern, int a_options)
    : m_text(a_pattern), m_options(PCRE2_UTF | PCRE2_UCP | PCRE2_MATCH_INVALID_UTF) {
  if (a_options & IgnoreCase) m_options |= PCRE2_CASELESS;
  if (a_options & DotMatchesAll) m_options |= PCRE2_DOTALL;
  // The shared pointer takes over the deleter Free, and copies of a Pattern share one compiled
  // code.
  m_code = Compile(m_text, m_options);
}

std::optional<Pattern::Match> Pattern::Find(std::string_view a_text, size_t a_from) const {
  return Run(a_text, a_from, 0);
}

int Pattern::RunCounted(std::string_view a_text, size_t a_from, uint32_t a_options, pcre2_match_data* a_data) const {
  const Code code = Compile(m_text, m_options | PCRE2_AUTO_CALLOUT);
  const Context context(pcre2_match_context_create(nullptr));
  pcre2_set_match_limit(context.get(), c_mostSteps);
  uint32_t steps = 0;
  // PCRE2 calls this before each item of the pattern, because of PCRE2_AUTO_CALLOUT. The counter
  // is not reset between start positions. A negative return value ends the search and becomes the
  // result of pcre2_match.
  const auto count = [](pcre2_callout_block*, void* a_steps) {
    return ++*static_cast<uint32_t*>(a_steps) > c_mostSteps ? PCRE2_ERROR_MATCHLIMIT : 0;
  };
  pcre2_set_callout(context.get(), count, &steps);
  const int result = RunCode(code.get(), a_text, a_from, a_options, a_data, context.get());
  if (result == PCRE2_ERROR_MATCHLIMIT) {
    static LogSubSystem& SubSys = LogSubSystem::Create("Pattern", LogLevel::All);
    log::Final(SubSys.Warning() + "The search for " + m_text + " was cancelled: it exceeds the step limit.");
  }
  return result;
}

std::optional<Pattern::Match> Pattern::Run(std::string_view a_text, size_t a_from, uint32_t a_options) const {
  // A search may start right at the end of the text, where an empty match is still possible.
  if (a_from > a_text.size()) return std::nullopt;
  std::unique_ptr<pcre2_match_data, Free> data(pcre2_match_data_create_from_pattern(m_code.get(), nullptr));
  // PCRE2 applies its limit to each start position, not to the whole search. Most searches stay below a limit that is
  // safe for all positions together. The others are repeated with RunCounted, which counts every step and is slower.
  static thread_local const Context context(pcre2_match_context_create(nullptr));
  // The end of the text counts as a start position too, so the divisor is at least 1. With 999
  // bytes from 0 there are 1000 places and a limit of 1000 for each; above 10,000 places the
  // minimum of 100 applies.
  const size_t places = a_text.size() - a_from + 1;
  pcre2_set_match_limit(context.get(), std::max<uint32_t>(100, static_cast<uint32_t>(c_mostSteps / places)));
  int count = RunCode(m_code.get(), a_text, a_from, a_options, data.get(), context.get());
  if (count == PCRE2_ERROR_MATCHLIMIT) count = RunCounted(a_text, a_from, a_options, data.get());
  // Errors and a cancelled search are negative like "no match", so callers see them as nothing
  // found.
  if (count <= 0) return std::nullopt;
  const size_t* bounds = pcre2_get_ovector_pointer(data.get());
  // \K in a pattern can put the start of a match after its end.
  if (bounds[0] > bounds[1]) return std::nullopt;
  Match match;
  match.start = bounds[0];
  match.groups.resize(pcre2_get_ovector_count(data.get()));
  // Groups that took no part keep the null view from resize, by which Split tells them from empty
  // groups.
  for (size_t i = 0; i < match.groups.size(); ++i)
    if (bounds[2 * i] != PCRE2_UNSET) match.groups[i] = a_text.substr(bounds[2 * i], bounds[2 * i + 1] - bounds[2 * i]);
  return match;
}

// Splitting "a1b" at "(\d)" gives "a", "1", "b". Find gets the whole text with an offset, so
// look-behind can see what precedes it.
std::vector<std::string_view> Pattern::Split(std::string_view a_text) const {
  std::vector<std::string_view> pieces;
  size_t pieceStart = 0, from = 0;
  while (auto match = Find(a_text, from)) {
    pieces.push_back(a_text.substr(pieceStart, match->start - pieceStart));
    for (size_t i = 1; i < match->groups.size(); ++i)
      if (match->groups[i].data()) pieces.push_back(match->groups[i]);
    pieceStart = from = match->End();
    if (!match->Text().empty()) continue;
    // After an empty match, continue at least one character further.
    if (from == a_text.size()) break;
    // The search skips a whole UTF-8 character, since the same empty match would be found again at
    // this place. pieceStart stays, so the skipped character belongs to the next piece: "ab" split
    // at "x*" gives "", "a", "b", "".
    std::string_view rest = a_text.substr(from);
    TakeCharacter(rest);
    from = a_text.size() - rest.size();
  }
  pieces.push_back(a_text.substr(pieceStart));
  return pieces;
}

}  // namespace qorv
