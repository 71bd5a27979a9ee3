// A regular expression over UTF-8 text: link mark-up, template tokens, name rules, headers. Patterns may come from
// content: the steps of a search are limited, and a search that needs more finds nothing.
#pragma once

#include <concepts>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

struct pcre2_real_code_8;
struct pcre2_real_match_data_8;

namespace qorv {

struct PatternError : std::invalid_argument {
  using std::invalid_argument::invalid_argument;
};

class Pattern {
 public:
  enum Option { None = 0, IgnoreCase = 1, DotMatchesAll = 2 };

  // Views into the searched text. The first group is the whole match; a group that took no part has no data().
  struct Match {
    size_t start = 0;
    std::vector<std::string_view> groups;

    std::string_view Text() const { return groups[0]; }
    size_t End() const { return start + groups[0].size(); }
  };

  // Throws PatternError for a text that is no pattern.
  explicit Pattern(std::string_view a_pattern, int a_options = None);

  std::optional<Match> Find(std::string_view a_text, size_t a_from = 0) const;
  bool IsIn(std::string_view a_text) const { return Find(a_text).has_value(); }

  // The text between the matches, and between those pieces the groups of each match that took part.
  std::vector<std::string_view> Split(std::string_view a_text) const;

  // What they give would lie in a text that is gone: give it a name first.
  template <std::same_as<std::string> Text>
  void Find(Text&& a_text, size_t a_from = 0) const = delete;
  template <std::same_as<std::string> Text>
  void Split(Text&& a_text) const = delete;

 private:
  std::optional<Match> Run(std::string_view a_text, size_t a_from, uint32_t a_options) const;
  int RunCounted(std::string_view a_text, size_t a_from, uint32_t a_options, pcre2_real_match_data_8* a_data) const;

  std::shared_ptr<const pcre2_real_code_8> m_code;
  std::string m_text;
  uint32_t m_options;
};

}  // namespace qorv
