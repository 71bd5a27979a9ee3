/*
 * Keeps one process-wide list of commands and runs typed lines against it. Registration walks the
 * described methods of a class and its bases, and stores each marked method under its name in
 * lower case. ProcessCommand splits a line into tokens, looks up the first one in that list,
 * converts the others to the types of the method's parameters and calls the method. Problems on
 * this path come back as a CommandResult with ERROR, including standard exceptions thrown by the
 * command. The list has no lock, so all calls must come from one thread.
 */
#include "console/CSRCommandProcessor.h"

#include <algorithm>
#include <utility>

#include "console/CSR.h"
#include "console/StringConversion.h"
#include "foundation/text/Fill.h"
#include "foundation/text/Letters.h"
#include "foundation/text/String_Extension.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(CSRCommandAttribute) {}
QORV_DESCRIBE_ENUM(CSRCommandProcessor::CommandResult::ReturnType) {
  QORV_MEMBERS(CSRCommandProcessor::CommandResult::ReturnType, SUCCESS, WARNING, ERROR);
}

using Command = CSRCommandProcessor::Command;
using CommandResult = CSRCommandProcessor::CommandResult;

std::string CSRCommandAttribute::ToString() const {
  return Fill("CSRCommandAttribute - Command[{0}] , Desc[{1}]", m_command, m_description);
}

// Gives "Help" for CSRCommands::HelpCommand, because its attribute sets a name, and the method's
// own name where the attribute leaves it empty. Without a method and a name in the attribute, the
// result is "".
std::string Command::CommandName() const {
  if (m_attribute && !m_attribute->m_command.empty()) return m_attribute->m_command;
  return m_methodInfo ? m_methodInfo->Name() : "";
}
std::string Command::ToString() const {
  return Fill("Command - Name[{0}] , MethodInfo[{1}] , MethodObject[{2}] , Attribute[{3}]", CommandName(),
              m_methodInfo ? m_methodInfo->Declaring().Name() + "." + m_methodInfo->Name() : "",
              m_methodObject ? m_methodObject->ToText() : "", m_attribute ? m_attribute->ToString() : "");
}

std::string CommandResult::ToString() const {
  return Fill("CommandResult - Return[{0}] , Result[{1}]", Value(m_returnType).ToText(), m_result);
}

// --- Registry ---

namespace {

std::vector<CSRCommandProcessor::Entry>& Commands() {
  // The vector is allocated once and not deleted, so the list stays usable while other static
  // objects are destroyed at exit.
  static auto& commands = *new std::vector<CSRCommandProcessor::Entry>();
  return commands;
}

// Calls a_do for each static or each non-static command of the class. Returns true if all calls have returned true.
template <class Do>
bool ForEachCommand(const TypeInfo& a_type, bool a_isStatic, Do a_do) {
  bool allDone = true;
  // Starts at the class itself and then climbs to its bases. If both have a command with the same
  // name, the one of the derived class is therefore registered first and kept.
  for (const TypeInfo* type = &a_type; type; type = type->Base()) {
    for (const MethodInfo& method : type->Methods()) {
      if (method.IsStatic() != a_isStatic) continue;
      for (const Ref<Mark>& mark : method.OwnMarks()) {
        const auto attribute = As<CSRCommandAttribute>(mark);
        // The &= operator evaluates its right side even when allDone is already false, so one
        // refused command does not stop the others. With && in its place, the walk would skip all
        // commands after the first failure. A method with two attributes yields two commands.
        if (attribute) allDone &= a_do(Command{attribute, &method, nullptr});
      }
    }
  }
  return allDone;
}

}  // namespace

// Refers to the live list, so registering or removing commands while iterating over it invalidates
// the iterators.
const std::vector<CSRCommandProcessor::Entry>& CSRCommandProcessor::CommandMap() {
  return Commands();
}

bool CSRCommandProcessor::RegisterCommands(Object* a_object) {
  return a_object && RegisterCommands(a_object->Type(), a_object);
}
bool CSRCommandProcessor::RegisterCommands(const TypeInfo& a_type, Object* a_object) {
  // Without an object, the static methods are selected, and with one, only the non-static ones. A
  // class that has both kinds needs two calls, as in CSRCommands::OnCreated.
  return ForEachCommand(a_type, !a_object, [a_object](const Command& a_command) {
    return RegisterCommand(a_command.CommandName(), a_command.m_methodInfo, a_object, a_command.m_attribute);
  });
}
bool CSRCommandProcessor::RegisterCommand(std::string_view a_command, const MethodInfo* a_methodInfo,
                                          Object* a_methodObject, Ref<CSRCommandAttribute> a_attribute) {
  // "AddGold" and "addgold" give the same key, so the second of them is refused as taken.
  const std::string key = ToLower(a_command);
  const bool isTaken = std::ranges::count(Commands(), key, &Entry::key) != 0;
  // A non-static method needs an object to be called on, so it is refused here without one.
  if (!a_methodInfo || isTaken || (!a_methodInfo->IsStatic() && !a_methodObject)) return false;
  Commands().push_back({key, {std::move(a_attribute), a_methodInfo, a_methodObject}});
  return true;
}

bool CSRCommandProcessor::UnregisterCommands(Object* a_object) {
  return a_object && UnregisterCommands(a_object->Type(), a_object);
}
bool CSRCommandProcessor::UnregisterCommands(const TypeInfo& a_type, Object* a_object) {
  // Finds the names again from the attributes, by the same walk as the registration. The result is
  // false if any of these names was not in the list.
  return ForEachCommand(a_type, !a_object,
                        [](const Command& a_command) { return UnregisterCommand(a_command.CommandName()); });
}
bool CSRCommandProcessor::UnregisterCommand(std::string_view a_command) {
  const std::string key = ToLower(a_command);
  return std::erase_if(Commands(), [&key](const Entry& a_entry) { return a_entry.key == key; }) > 0;
}
void CSRCommandProcessor::UnregisterAllCommands() {
  Commands().clear();
}

void CSRCommandProcessor::PrintCommands(bool a_showUsage, const std::string& a_searchPattern) {
  // The count covers the whole list. A search prints no count, only its pattern.
  std::string text = a_searchPattern.empty() ? Fill("Commands : Count - {0}\n", Commands().size())
                                             : Fill("Search results for {0}:\n", a_searchPattern);
  const std::string pattern = ToLower(a_searchPattern);
  for (const Entry& entry : Commands()) {
    const std::string name = entry.command.CommandName();
    // Both sides are in lower case, so "GOLD" finds "AddGold".
    if (!String_Extension::Contains(ToLower(name), pattern)) continue;
    const std::string description = entry.command.m_attribute ? entry.command.m_attribute->m_description : "";
    text += a_showUsage ? Fill("[{0}] {1}\n", name, description) : entry.command.ToString() + "\n";
  }
  // The whole list is one message, so it also takes up only one place in the limited store of
  // CSRLogReactor.
  CSR::Status(text);
}

// --- Parsing and calling ---

namespace {

CommandResult Failed(std::string a_message) {
  return {CommandResult::ReturnType::ERROR, std::move(a_message)};
}

// Splits the line at spaces, except within quotes. The search for the end of an argument begins at its second
// character, so "" is not an empty argument, but begins one that continues to the next quote.
std::vector<std::string> ReadTokens(const std::string& a_line) {
  std::vector<std::string> tokens;
  for (size_t at = 0; at < a_line.size();) {
    if (a_line[at] == ' ') {
      ++at;
      continue;
    }
    const bool isQuoted = a_line[at] == '"';
    if (isQuoted) ++at;
    // For example, in say "a b" 5 the second token starts behind the quote at index 5 and ends
    // before the quote at index 8, which gives a b. If the closing quote or a further space is
    // missing, the token extends to the end of the line. A quote inside an unquoted token is an
    // ordinary character.
    const size_t end = std::min(a_line.find(isQuoted ? '"' : ' ', at + 1), a_line.size());
    // A quote as the last character of the line leaves nothing to read and gives an empty
    // argument.
    tokens.push_back(at < a_line.size() ? a_line.substr(at, end - at) : "");
    // Skips the closing quote or the space that ended the token.
    at = end + 1;
  }
  return tokens;
}

}  // namespace

CommandResult CSRCommandProcessor::ProcessCommand(const std::string& a_string) {
  if (a_string.empty()) return Failed("Null or Empty string");
  std::vector<std::string> tokens = ReadTokens(a_string);
  // Reached by a line that consists only of spaces.
  if (tokens.empty()) return Failed(Fill("Unable to retrieve a command argument for input[{0}]", a_string));
  std::string key = ToLower(tokens.front());
  // Accepts "/help" as well as "help". If the token has only slashes, find_first_not_of returns
  // npos, and the limit to the size of the key makes it empty.
  key.erase(0, std::min(key.find_first_not_of('/'), key.size()));
  // From here on, the tokens hold only the arguments, so that used can serve as their index.
  tokens.erase(tokens.begin());

  const auto found = std::ranges::find(Commands(), key, &Entry::key);
  if (found == Commands().end()) return Failed("No command for arg[" + key + "]");
  const Command command = found->command;  // a copy, since the command may change the list
  const std::string name = command.CommandName();
  if (!command.m_methodInfo) return Failed("MethodInfo not set for - " + name);
  if (!command.m_methodInfo->IsStatic() && !command.m_methodObject) {
    return Failed("Method object is null for - " + name);
  }

  const std::span<const ParameterInfo> parameters = command.m_methodInfo->Parameters();
  std::vector<Value> values;
  size_t used = 0;
  for (const ParameterInfo& parameter : parameters) {
    // A parameter such as const std::string& is converted as a plain std::string.
    const bool isReference = parameter.type->Kind() == TypeKind::Reference;
    const TypeInfo& type = isReference ? parameter.type->Element() : *parameter.type;
    // A parameter that can take a CSRCommandAttribute receives the command's own attribute. It
    // uses up no token, which is why used and values.size() can differ.
    if (type.IsClass() && CSRCommandAttribute::StaticType().Is(type)) {
      if (!command.m_attribute) {
        return Failed(Fill("CSRCommandAttribute - Unable to convert attribute[{0}] to type[{1}] - Command[{2}]", "",
                           type.FullName(), name));
      }
      values.emplace_back(command.m_attribute);
    } else if (used < tokens.size()) {
      std::string error;
      Value value = StringConversion::TryGetObjectFromString(type, tokens[used], error);
      // A value of none counts as a failure even if the conversion has given no error text.
      if (value.IsNone() || !error.empty()) {
        return Failed(Fill("Cannot convert arg[{0}] to type[{1}] - Error[{2}] - Command[{3}]", tokens[used],
                           type.FullName(), error, name));
      }
      values.push_back(std::move(value));
      // Defaults are used only after the typed arguments have run out, so an argument in the
      // middle cannot be left out.
      ++used;
    } else if (parameter.byDefault) {
      values.push_back(*parameter.byDefault);
    } else {
      // Leaves values shorter than parameters, which the check below reports.
      break;
    }
  }
  // Catches both too many and too few arguments. For a method with one parameter and no default,
  // "AddGold 500 7" stops with used at 1 of 2 tokens, and "AddGold" alone with 0 of 1 values.
  if (used < tokens.size() || values.size() < parameters.size()) {
    return Failed(
        Fill("Parsing arguments[{0}] failed to match params. argIndex[{1}] argCount[{2}] ; paramIndex[{3}] "
             "paramCount[{4}] ; Command[{5}]",
             a_string, used, tokens.size(), values.size(), parameters.size(), name));
  }

  // Exceptions derived from std::exception end here and become an error result, so a failing
  // command does not unwind into the caller of ProcessCommand.
  try {
    command.m_methodInfo->Call(command.m_methodObject.Get(), values);
  } catch (const std::exception& error) {
    return Failed(Fill("Exception[{0}] invoking method for Command[{1}]", error.what(), name));
  }
  return {CommandResult::ReturnType::SUCCESS,
          Fill("Successfully used input[{0}] to call Command[{1}]", a_string, name)};
}

}  // namespace qorv
