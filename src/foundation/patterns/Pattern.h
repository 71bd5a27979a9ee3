// A regular expression for UTF-8 text, such as link mark-up, template tokens, name rules and headers. Patterns may come
// from content, so the steps of a search are limited; a search that exceeds the limit finds nothing.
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

  // The groups are views into the searched text. The first one is the whole match. The data() of a group that did not
  // take part is null.
  struct Match {
    size_t start = 0;
    std::vector<std::string_view> groups;

    std::string_view Text() const { return groups[0]; }
    size_t End() const { return start + groups[0].size(); }
  };

  // Throws PatternError if the pattern is invalid.
  explicit Pattern(std::string_view a_pattern, int a_options = None);

  std::optional<Match> Find(std::string_view a_text, size_t a_from = 0) const;
  bool IsIn(std::string_view a_text) const { return Find(a_text).has_value(); }

  // Returns the text between the matches, with the captured groups of each match in between.
  std::vector<std::string_view> Split(std::string_view a_text) const;

  // Deleted for temporary strings: the results are views into the searched text.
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
