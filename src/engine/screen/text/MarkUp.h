// Reads the tags in the text of a label: <size=N>, <color=#RRGGBB>, <color=#RRGGBBAA>, <color=name>, <b> and <i>, with
// their closing tags. Upper and lower case are equivalent. Unknown tags and tags without a partner are shown as text,
// since player names may contain such characters.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "foundation/math/Vectors.h"

namespace qorv {

// A part of the text with the same style. Positions count UTF-16 units. The gaps between spans are tags.
struct TextSpan {
  int first = 0;
  int end = 0;
  float size = 0;  // 0: the size of the label
  bool isColored = false;
  bool bold = false;
  bool slanted = false;
  Color color{};
};

// Returns the non-empty spans in order.
std::vector<TextSpan> ReadMarkUp(std::u16string_view a_text);

// For names and messages of players that are inserted into a text with tags or placeholders such as "{his[m]|her[f]}".
// Tags and placeholders in them have no effect and are shown as they were written.
std::string EscapeTags(std::string_view a_text);
// Removes the tags from a message of a player.
std::string RemoveTags(std::string_view a_text);

}  // namespace qorv
