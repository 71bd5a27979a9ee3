/*
 * Compiles a regular expression with PCRE2 and runs it over UTF-8 text. Find and MatchAt both call
 * Run and differ only in whether the match may start later than the given place; Split calls Find
 * repeatedly. Positions are byte offsets and the pieces are views, so the searched text must
 * outlive them.
 */
#include "foundation/text/Pattern.h"

// Must be defined before pcre2.h is included: it maps the generic names to the 8-bit functions.
#define PCRE2_CODE_UNIT_WIDTH 8
#include <pcre2.h>

#include <string>

#include "foundation/text/Utf16.h"

namespace qorv {
namespace {

// Bounds the backtracking of a single match. Reaching it is an error in PCRE2, which Run reports
// as no match.
constexpr uint32_t c_mostSteps = 1'000'000;

struct Free {
  void operator()(pcre2_match_data* a_data) const { pcre2_match_data_free(a_data); }
  void operator()(pcre2_match_context* a_context) const { pcre2_match_context_free(a_context); }
};

// Created on the first call and then shared by all patterns; matching only reads it.
pcre2_match_context* Limits() {
  static const std::unique_ptr<pcre2_match_context, Free> context = [] {
    std::unique_ptr<pcre2_match_context, Free> made(pcre2_match_context_create(nullptr));
    pcre2_set_match_limit(made.get(), c_mostSteps);
    return made;
  }();
  return context.get();
}

}  // namespace

Pattern::Pattern(std::string_view a_pattern, int a_options) {
  // With PCRE2_MATCH_INVALID_UTF, a text with malformed bytes can still be searched; the match
  // just never includes them. PCRE2_UCP makes classes such as \w and \d follow Unicode.
  uint32_t options = PCRE2_UTF | PCRE2_UCP | PCRE2_MATCH_INVALID_UTF;
  if (a_options & IgnoreCase) options |= PCRE2_CASELESS;
  if (a_options & DotMatchesAll) options |= PCRE2_DOTALL;
  int error = 0;
  size_t place = 0;
  pcre2_code* code =
      pcre2_compile(reinterpret_cast<PCRE2_SPTR>(a_pattern.data()), a_pattern.size(), options, &error, &place, nullptr);
  if (!code) {
    PCRE2_UCHAR message[200];
    pcre2_get_error_message(error, message, sizeof message);
    throw PatternError("Not a pattern: \"" + std::string(a_pattern) + "\": " + reinterpret_cast<char*>(message) +
                       " at " + std::to_string(place) + ".");
  }
  m_code = {code, [](pcre2_code* a_code) { pcre2_code_free(a_code); }};
}

std::optional<Pattern::Match> Pattern::Find(std::string_view a_text, size_t a_from) const {
  return Run(a_text, a_from, 0);
}

std::optional<Pattern::Match> Pattern::MatchAt(std::string_view a_text, size_t a_place) const {
  // The whole text is passed with an offset, not cut off, so lookbehinds still see what precedes
  // a_place.
  return Run(a_text, a_place, PCRE2_ANCHORED);
}

std::optional<Pattern::Match> Pattern::Run(std::string_view a_text, size_t a_from, uint32_t a_options) const {
  if (a_from > a_text.size()) return std::nullopt;
  std::unique_ptr<pcre2_match_data, Free> data(pcre2_match_data_create_from_pattern(m_code.get(), nullptr));
  int count = pcre2_match(m_code.get(), reinterpret_cast<PCRE2_SPTR>(a_text.data()), a_text.size(), a_from, a_options,
                          data.get(), Limits());
  if (count <= 0) return std::nullopt;
  const size_t* places = pcre2_get_ovector_pointer(data.get());
  // \K can put the start of a match behind its end.
  if (places[0] > places[1]) return std::nullopt;
  Match match;
  match.start = places[0];
  // Covers every group of the pattern, whereas count stops at the last one that matched. For
  // (a)|(b) on "a", count is 2 but there are 3 entries, and the last keeps its null data().
  match.groups.resize(pcre2_get_ovector_count(data.get()));
  for (size_t i = 0; i < match.groups.size(); ++i)
    if (places[2 * i] != PCRE2_UNSET) match.groups[i] = a_text.substr(places[2 * i], places[2 * i + 1] - places[2 * i]);
  return match;
}

// Captured groups become pieces too: "a1b" split by (\d) gives "a", "1", "b". Groups that took no
// part in the match are left out.
std::vector<std::string_view> Pattern::Split(std::string_view a_text) const {
  std::vector<std::string_view> pieces;
  size_t pieceStart = 0, from = 0;
  while (auto match = Find(a_text, from)) {
    pieces.push_back(a_text.substr(pieceStart, match->start - pieceStart));
    for (size_t i = 1; i < match->groups.size(); ++i)
      if (match->groups[i].data()) pieces.push_back(match->groups[i]);
    pieceStart = from = match->End();
    if (!match->Text().empty()) continue;
    // An empty match: the next one lies at least a character on.
    if (from == a_text.size()) break;
    // Steps over a whole character, so that the search never resumes inside one. pieceStart stays
    // behind, which keeps the skipped character in the next piece.
    std::string_view rest = a_text.substr(from);
    TakeCharacter(rest);
    from = a_text.size() - rest.size();
  }
  pieces.push_back(a_text.substr(pieceStart));
  return pieces;
}

}  // namespace qorv
