/*
 * Registers and runs the console commands that list, clear and reset exhaustion. The two clear
 * commands look up the exhaustion template, work out the price and fill a message, which a shared
 * helper sends to the server. The server's answer then goes to ExhaustionRequestManager, so these
 * commands change no player data themselves. Listing only reads the loaded player data, while the
 * reset changes that data at once and also sends an action.
 */
#include "console/commands/ExhaustionCommands.h"

#include <string>
#include <vector>

#include "console/CSR.h"
#include "console/commands/ConsoleGame.h"
#include "console/commands/DescribeCommand.h"
#include "foundation/text/Fill.h"
#include "net/server_actions/CSRActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/reports/ExhaustionRequestManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/ExhaustionTemplateManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/town/TownData.h"
#include "simulation/units/UnitTemplate.h"

namespace qorv {

QORV_DESCRIBE(ExhaustionCommands) {
  Command(type, "ClearUnitExhaustion", &Self::ClearUnitExhaustion, "ClearUnitExhaustion <citizenID> <exhaustionID>")
      .Parameter("a_citizenID")
      .Parameter("a_exhaustionID");
  Command(type, "ClearAllExhaustion", &Self::ClearAllExhaustion, "ClearAllExhaustion <exhaustionID>")
      .Parameter("a_exhaustionID");
  Command(type, "ListExhaustion", &Self::ListExhaustion, "ListExhaustion");
  Command(type, "ResetExhaustionDataAction", &Self::ResetExhaustionDataAction);
}

// Sends a request to clear exhaustion. The player only pays when the server has confirmed it.
template <class Answer>
static void SendClearRequest(const char* a_call, const Ref<ExhaustionClearMessage>& a_message, const char* a_what,
                             void (ExhaustionRequestManager::*a_onCleared)(const Answer&)) {
  // The handle is filled in here, so the callers only set the price and the ids.
  a_message->HandleID = QorvUserManager::LocalPlayerHandleID();
  // The callback owns a string copy of a_what and a copy of the member pointer, so it needs
  // nothing from this call when the response arrives later.
  const auto onDone = [what = std::string(a_what), a_onCleared](const VTSRequest::Response* a_response) {
    // Zero is the only status code that counts as success. A missing response is handled like any
    // other status.
    if (!a_response || a_response->StatusCode != 0) {
      return CSR::Error(Fill("Server unable to process {0} (null response)", what));
    }
    // A response without a readable Answer stops here, so a_onCleared can take its argument by
    // reference.
    const auto answer = a_response->Get<Ref<Answer>>();
    if (!answer) return CSR::Error(Fill("Server unable to process {0} response", what));
    (Ref(ExhaustionRequestManager::Instance()).Get()->*a_onCleared)(*answer);
  };
  ConsoleGame::SendRequest(a_call, {{"a_message", Value(a_message)}}, onDone);
}

// The price is the template's fixed m_unitResetCost, whereas ClearAllExhaustion has to count the
// exhausted units first.
void ExhaustionCommands::ClearUnitExhaustion(int32_t a_citizenID, int32_t a_exhaustionID) {
  const ExhaustionTemplate* exhaustion = ExhaustionTemplateManager::Find(a_exhaustionID);
  if (!exhaustion) return CSR::Error(Fill("Invalid ExhaustionID:{0}", a_exhaustionID));
  const auto message = New<ExhaustionClearSingleMessage>();
  message->CurrencySpent = exhaustion->m_unitResetCost;
  message->ExhaustionID = a_exhaustionID;
  message->InstanceID = a_citizenID;
  SendClearRequest("PlayerDataStore/ClearUnitExhaustion", message, "cleanse unit",
                   &ExhaustionRequestManager::OnSingleCleared);
}

void ExhaustionCommands::ClearAllExhaustion(int32_t a_exhaustionID) {
  const ExhaustionTemplate* exhaustion = ExhaustionTemplateManager::Find(a_exhaustionID);
  if (!exhaustion) return CSR::Error(Fill("Invalid ExhaustionID:{0}", a_exhaustionID));
  if (!exhaustion->CanPayToResetLibrary())
    return CSR::Error(Fill("Can't pay to clear ExhaustionID:{0}", a_exhaustionID));
  // The record is needed before the message can be built, because the price depends on it. Missing
  // exhaustion data and a missing record for this id end in the same error.
  const Ref<PlayerExhaustionData> player = ConsoleGame::Data().PlayerExhaustionData;
  const ExhaustionData* record = player ? player->TryGetExhaustionData(a_exhaustionID) : nullptr;
  if (!record) return CSR::Error(Fill("No unit is exhausted for ExhaustionID:{0}", a_exhaustionID));
  const auto message = New<ExhaustionClearMessage>();
  message->CurrencySpent = exhaustion->GetLibraryResetCost(record->InstancesExhausted());
  message->ExhaustionID = a_exhaustionID;
  SendClearRequest("PlayerDataStore/ClearAllExhaustion", message, "cleanse all",
                   &ExhaustionRequestManager::OnAllCleared);
}

void ExhaustionCommands::ListExhaustion() {
  const PlayerData& player = ConsoleGame::Data();
  if (!player.PlayerExhaustionData) return CSR::Status("No Existing PlayerExhaustionData");
  const std::vector<int32_t> exhaustions = player.PlayerExhaustionData->GetAllCurrentExhaustionIDs();
  if (exhaustions.empty()) return CSR::Status("No Active Exhaustion");
  std::string text;
  for (const int32_t exhaustion : exhaustions) {
    text += Fill("Citizens with Exhaustion ID:{0} ", exhaustion);
    // The whole town is scanned again for each exhaustion id, so a citizen with two exhaustions is
    // printed on both lines.
    for (const Ref<CitizenData>& citizen : player.Town->AllCitizens) {
      if (!player.PlayerExhaustionData->IsInstanceExhausted(citizen->TemplateID(), exhaustion)) continue;
      const UnitTemplate* unit = citizen->Template();
      // The name is followed directly by the id: a unit with DebugName "Archer" and template id 12
      // gives "ArcherID:12 ". Without a template only "ID:12 " is printed.
      text += Fill("{0}ID:{1} ", unit ? unit->DebugName : "", citizen->TemplateID());
    }
    text += "\n";
  }
  CSR::Status(text);
}

void ExhaustionCommands::ResetExhaustionDataAction() {
  // The loaded data is reset first and the action is sent afterwards, with no callback that could
  // report a result here.
  Ref(ConsoleGame::Data().PlayerExhaustionData)->CSR_ResetExhaustionDataAction();
  ConsoleGame::Send<CSRResetExhaustionDataAction>();
}

}  // namespace qorv
