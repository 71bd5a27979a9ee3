// A part of the content check (Content::CheckAll). Checks that each key in a text file is followed by its text and
// occurs only once, and that the mark-up of the texts is complete.
#include <fmt/format.h>

#include <algorithm>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/content/Content.h"
#include "foundation/text/String_Extension.h"

namespace qorv {

namespace {

bool IsKey(std::string_view a_line) {
  return !a_line.empty() && std::ranges::all_of(a_line, [](char a_letter) {
    return a_letter == '_' || (a_letter >= '0' && a_letter <= '9') || (a_letter >= 'A' && a_letter <= 'Z') ||
           (a_letter >= 'a' && a_letter <= 'z');
  });
}

// Returns false if a $ or a brace has no counterpart, as in "$NUM coins".
bool HasCompleteMarkup(std::string_view a_text) {
  int dollars = 0, braces = 0;
  for (size_t i = 0; i < a_text.size(); ++i) {
    const char sign = a_text[i];
    if (sign == '\\') ++i;  // escapes the next character
    if (sign == '$') ++dollars;
    if (sign == '{') ++braces;
    if (sign == '}') --braces;
  }
  return dollars % 2 == 0 && braces == 0;
}

std::vector<std::string> CheckTextFile(const TextResource& a_file) {
  std::vector<std::string_view> lines = String_Extension::Split(a_file.Text(), "\n");
  for (std::string_view& line : lines) line = line.substr(0, line.find('\r'));
  if (lines.size() % 2 == 1 && lines.back().empty()) lines.pop_back();
  std::vector<std::string> faults;
  std::set<std::string_view> keys;
  for (size_t i = 0; i < lines.size(); i += 2) {
    if (!IsKey(lines[i]) || i + 1 == lines.size()) {
      constexpr const char* c_fault = "line {}: expected a key and its text, found \"{}\"; a line above may be missing";
      faults.push_back(fmt::format(c_fault, i + 1, lines[i]));
      break;  // the next lines would be reported, too
    }
    if (!keys.insert(lines[i]).second) {
      faults.push_back(fmt::format("There are two texts {}_{}", a_file.Name(), lines[i]));
    }
    // Screens use texts with this key to show nothing.
    if (lines[i + 1].empty() && lines[i] != "Nothing") {
      faults.push_back(fmt::format("line {}: {} has no text; only the key \"Nothing\" may be empty", i + 2, lines[i]));
    }
    if (!HasCompleteMarkup(lines[i + 1])) {
      faults.push_back(fmt::format("line {}: a $ or brace has no counterpart: {}", i + 2, lines[i + 1]));
    }
  }
  return faults;
}

[[maybe_unused]] const bool s_registered = [] {
  Content::AddCheck([](const EngineObject& a_asset) -> std::vector<std::string> {
    const auto* file = dynamic_cast<const TextResource*>(&a_asset);
    const bool isXml = file && file->Text().starts_with('<');  // the list of a language's files
    const bool hasTexts = file && !isXml && Content::Load<TextResource>("Strings/" + file->Name()) == file;
    return hasTexts ? CheckTextFile(*file) : std::vector<std::string>();
  });
  return true;
}();

}  // namespace

}  // namespace qorv
