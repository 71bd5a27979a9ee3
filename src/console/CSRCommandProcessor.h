// Holds the console commands, and parses and calls them:
//
//   CSRCommandProcessor::ProcessCommand("AddGold 500").m_result
//
// A command is a method with a CSRCommandAttribute. Its parameters can be strings, numbers, booleans and all types that
// StringConversion supports. Commands return nothing; they report their result on the log channel "CSR". ProcessCommand
// returns an error only if the line is invalid or the command has thrown an exception. Main thread only.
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
    Ref<Object> m_methodObject;  // null for a static method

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
    std::string key;  // the name in lower case
    Command command;
  };

  // Registers the static commands of a class or, with an object, its member commands. Inherited ones are included.
  // Returns false if any of the names is already used. The existing command is kept, and all others are still
  // registered.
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
  // Prints all commands whose names contain the pattern, either with their descriptions or with all details. An empty
  // pattern matches all.
  static void PrintCommands(bool a_showUsage, const std::string& a_searchPattern);
  // In the order of their registration.
  static const std::vector<Entry>& CommandMap();
};

QORV_ENUM(CSRCommandProcessor::CommandResult::ReturnType)

}  // namespace qorv
