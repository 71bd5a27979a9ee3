// Holds the console's commands: they are there as long as it is. It stands on the tree of the console's manager. The
// commands themselves lie in console/commands/, a class for each family; the list in CSRCommands.cpp names them.
#pragma once

#include <string>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/types/Value.h"

namespace qorv {

class CSRCommands final : public Component {
  QORV_TYPE(CSRCommands, Component)
 public:
  // Makes an argument of its own type from a text: the pattern for others.
  class AnyClassOrStruct final : public Object {
    QORV_TYPE(AnyClassOrStruct, Object)
   public:
    static Ref<AnyClassOrStruct> ConvertFromString(const std::string& a_string);
    std::string ToString() const { return "AnyClassOrStruct string - " + m_string; }
    std::string m_string;
  };

  void OnCreated() override;

  void HelpCommand(const std::string& a_searchPattern);

  // For commands that go on after their call. Throws without a holder.
  static void Run(Routine a_routine);

  // "1,2,3", or "NONE".
  template <class List>
  static std::string ListAsCommaSeparatedString(const List& a_list) {
    std::string text;
    bool isFirst = true;
    for (const auto& item : a_list) {
      if (!std::exchange(isFirst, false)) text += ",";
      text += Value(item).ToText();
    }
    return text.empty() ? "NONE" : text;
  }

 private:
  static Ref<CSRCommands> s_holder;
};

}  // namespace qorv
