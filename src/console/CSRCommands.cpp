/*
 * Fills the command list when the component is created and offers the commands a place to run
 * routines. OnCreated first stores the component in s_holder, then registers its own commands and
 * after them those of the listed families. Run later uses s_holder, so it depends on OnCreated
 * having run.
 */
#include "console/CSRCommands.h"

#include "console/CSRCommandProcessor.h"
#include "console/commands/AccountCommands.h"
#include "console/commands/BattleCommands.h"
#include "console/commands/CloseFriendCommands.h"
#include "console/commands/CombatCommands.h"
#include "console/commands/EventCommands.h"
#include "console/commands/EventLogCommands.h"
#include "console/commands/ExhaustionCommands.h"
#include "console/commands/GuildCommands.h"
#include "console/commands/GuildSafeCommands.h"
#include "console/commands/MissionCommands.h"
#include "console/commands/NoticeCommands.h"
#include "console/commands/PlayerCommands.h"
#include "console/commands/ProgressCommands.h"
#include "console/commands/ResourceCommands.h"
#include "console/commands/SafeCommands.h"
#include "console/commands/StoreCommands.h"
#include "console/commands/SystemCommands.h"
#include "console/commands/TownCommands.h"
#include "console/commands/TutorialCommands.h"
#include "foundation/types/Describe.h"

namespace qorv {

// In the order in which the help lists them.
static std::vector<const TypeInfo*> Families() {
  // The order also decides who keeps a name that occurs twice: the family listed first. A new
  // family must be added here, or its commands are not registered by OnCreated.
  return {&ResourceCommands::StaticType(),   &CombatCommands::StaticType(),   &TownCommands::StaticType(),
          &SafeCommands::StaticType(),       &MissionCommands::StaticType(),  &EventLogCommands::StaticType(),
          &EventCommands::StaticType(),      &BattleCommands::StaticType(),   &PlayerCommands::StaticType(),
          &SystemCommands::StaticType(),     &AccountCommands::StaticType(),  &NoticeCommands::StaticType(),
          &ProgressCommands::StaticType(),   &TutorialCommands::StaticType(), &StoreCommands::StaticType(),
          &ExhaustionCommands::StaticType(), &GuildCommands::StaticType(),    &GuildSafeCommands::StaticType(),
          &CloseFriendCommands::StaticType()};
}

QORV_DESCRIBE(CSRCommands) {
  // The default "" lets "help" run without an argument, and PrintCommands then lists everything.
  // The attribute replaces the method's name, so the command is called "Help" and not
  // "HelpCommand".
  type.Method("HelpCommand", &Self::HelpCommand)
      .Parameter("a_searchPattern", "")
      .With(New<CSRCommandAttribute>(
          "Help {command search pattern}: Lists all commands (optionally matching the pattern).", "Help"));
}
QORV_DESCRIBE(CSRCommands::AnyClassOrStruct) {
  QORV_METHODS(ConvertFromString);
}

Ref<CSRCommands> CSRCommands::s_holder;

// Returns an object for every string, so a conversion does not fail here. "buster" sets the text,
// and other input leaves it empty.
Ref<CSRCommands::AnyClassOrStruct> CSRCommands::AnyClassOrStruct::ConvertFromString(const std::string& a_string) {
  const auto made = New<AnyClassOrStruct>();
  if (a_string == "buster") made->m_string = "Buster found";
  return made;
}

void CSRCommands::OnCreated() {
  s_holder = this;
  // This object's own commands come first, so "Help" is already taken when the families are
  // registered. The next call adds the static commands of this class.
  CSRCommandProcessor::RegisterCommands(this);
  CSRCommandProcessor::RegisterCommands(Type());
  // Only a type is passed, so just the static methods of a family become commands.
  for (const TypeInfo* family : Families()) CSRCommandProcessor::RegisterCommands(*family);
}

void CSRCommands::HelpCommand(const std::string& a_searchPattern) {
  CSRCommandProcessor::PrintCommands(true, a_searchPattern);
}

void CSRCommands::Run(Routine a_routine) {
  // The families' commands are static and have no component of their own, so their routines are
  // started on this one.
  s_holder->Start(std::move(a_routine));
}

}  // namespace qorv
