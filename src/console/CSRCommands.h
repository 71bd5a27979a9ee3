// Registers all console commands when it is created. It is a component of the .tree file of CSRManager. The commands
// are in console/commands/, with one class for each topic. CSRCommands.cpp lists these classes.
#pragma once

#include <string>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/types/Value.h"

namespace qorv {

class CSRCommands final : public Component {
  QORV_TYPE(CSRCommands, Component)
 public:
  // An example of a type that can be created from a string, for use as a parameter of commands.
  class AnyClassOrStruct final : public Object {
    QORV_TYPE(AnyClassOrStruct, Object)
   public:
    static Ref<AnyClassOrStruct> ConvertFromString(const std::string& a_string);
    std::string ToString() const { return "AnyClassOrStruct string - " + m_string; }
    std::string m_string;
  };

  void OnCreated() override;

  void HelpCommand(const std::string& a_searchPattern);

  // Starts a routine for a command that continues after its call. Throws if there is no CSRCommands component.
  static void Run(Routine a_routine);

  // Returns "1,2,3", for example, or "NONE" for an empty list.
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
