// The commands of the console, and what makes a call out of a typed line:
//
//   CSRCommandProcessor::ProcessCommand("AddGold 500").m_result
//
// A command is a method with a CSRCommandAttribute. Its parameters are texts, numbers and truth values, and whatever
// StringConversion can make from a text. It returns nothing, and says on the channel "CSR" what came of it; only one
// that throws has failed for the console. Main thread only.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "console/CSRCommandAttribute.h"

namespace qorv {

class CSRCommandProcessor {
 public:
  struct Command {
    Ref<CSRCommandAttribute> m_attribute;
    const MethodInfo* m_methodInfo = nullptr;
    Ref<Object> m_methodObject;  // none for a static method

    std::string CommandName() const;
    std::string ToString() const;
  };
  struct CommandResult {
    enum class ReturnType : int32_t { SUCCESS, WARNING, ERROR };
    ReturnType m_returnType = ReturnType::SUCCESS;
    std::string m_result;

    std::string ToString() const;
  };
  struct Entry {
    std::string key;  // the name in small letters
    Command command;
  };

  // The static commands of a class, those of an object, or those of an object as a class has them; inherited ones too.
  // False when any name was taken: the first one keeps it. The others are registered all the same.
  static bool RegisterCommands(const TypeInfo& a_type) { return RegisterCommands(a_type, nullptr); }
  static bool RegisterCommands(Object* a_object);
  static bool RegisterCommands(const TypeInfo& a_type, Object* a_object);
  static bool RegisterCommand(std::string_view a_command, const MethodInfo* a_methodInfo, Object* a_methodObject,
                              Ref<CSRCommandAttribute> a_attribute);
  static bool UnregisterCommands(const TypeInfo& a_type) { return UnregisterCommands(a_type, nullptr); }
  static bool UnregisterCommands(Object* a_object);
  static bool UnregisterCommands(const TypeInfo& a_type, Object* a_object);
  static bool UnregisterCommand(std::string_view a_command);
  static void UnregisterAllCommands();

  static CommandResult ProcessCommand(const std::string& a_string);
  // Those whose names contain the pattern, or all: with their descriptions, or in every detail.
  static void PrintCommands(bool a_showUsage, const std::string& a_searchPattern);
  // In the order of their registration.
  static const std::vector<Entry>& CommandMap();
};

QORV_ENUM(CSRCommandProcessor::CommandResult::ReturnType)

}  // namespace qorv
