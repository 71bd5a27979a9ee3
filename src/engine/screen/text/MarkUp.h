// Tags inside a label's text: <size=N>, <color=#RRGGBB>, <color=#RRGGBBAA>, <color=name>, <b> and <i>, each with its
// closing tag, in any letter case. Whatever does not pair up, or is no such tag, is text: names of players stand
// between tags.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "foundation/math/Vectors.h"

namespace qorv {

// A stretch of text that looks the same. Places count 16-bit units; what lies between two stretches is a tag.
struct TextSpan {
  int first = 0;
  int end = 0;
  float size = 0;  // 0: the label's
  bool isColored = false;
  bool bold = false;
  bool slanted = false;
  Color color{};
};

// In their order, without empty ones.
std::vector<TextSpan> ReadMarkUp(std::u16string_view a_text);

// For names and messages of players within a text that has tags, or is filled with them: theirs are none, and are seen
// as they were written. So are the signs of localised texts ("{his[m]|her[f]}").
std::string WithoutTags(std::string_view a_text);
// For what players say: without the tags themselves.
std::string PlainWords(std::string_view a_text);

}  // namespace qorv
