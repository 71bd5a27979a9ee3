// The texts of the player's language, by section and key. A section is read from its file at the first look-up; a
// change of language forgets them all.
#pragma once

#include <string>

#include "platform/instances/Singleton.h"

namespace qorv {

class MadlibBlock;
class MadlibBlockList;

class StringTable : public Singleton<StringTable> {
  QORV_TYPE(StringTable, Singleton<StringTable>)
 public:
  // "*Section_Key" for an unknown key, "**Section_Key" for a section without a file.
  std::string GetString(const std::string& a_section, const std::string& a_key, bool& a_found);

  // Fills the text's variable parts, and reads its mark-up also without any.
  std::string FormatString(const std::string& a_formatString, const MadlibBlockList& a_args);
  std::string FormatString(const std::string& a_formatString, const MadlibBlock& a_args);
};

}  // namespace qorv
