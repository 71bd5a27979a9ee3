#include "tutorial/staging/GetPlayerTownNameAction.h"

#include "assets/AssetCacher.h"
#include "client/town/TownClientManager.h"
#include "engine/scene/Scenes.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/TownActions.h"
#include "simulation/game/Current.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/Screens.h"
#include "ui/friends/TownNamer.h"
#include "ui/hud/BlockWorldInteractionBehavior.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

QORV_DESCRIBE(GetPlayerTownNameAction) {
  QORV_FIELDS(m_TownNamerTID);
}

GetPlayerTownNameAction::GetPlayerTownNameAction() = default;
GetPlayerTownNameAction::~GetPlayerTownNameAction() = default;

void GetPlayerTownNameAction::Start() {
  const TownInstance* town = Current::PlayerTown();
  m_haveValidTownName = town && !town->DisplayName().empty();
  if (!m_haveValidTownName) GetTownName();
}
void GetPlayerTownNameAction::GetTownName() {
  if (m_TownNamerInstance || !TutorialManager::HasInstance()) return;
  m_TownNamerInstance = AssetCacher::Get().InstantiateComponent<TownNamer>(
      m_TownNamerTID, TutorialManager::Instance()->TutorialTransform());
  if (!m_TownNamerInstance) return;
  // Draw the prompt below message boxes, which show why a name was refused.
  SceneObject& prompt = m_TownNamerInstance->Owner();
  const SceneObject* boxes = Scenes::FindTag("Boxes");
  if (boxes && boxes->Parent() == prompt.Parent()) prompt.SetOrder(boxes->Order());
  m_TownNamerInstance->DisplayTownNamePrompt();
  TownNamer::NameCreated.Remove(this, &GetPlayerTownNameAction::GotValidTownName);
  TownNamer::NameCreated.Add(this, &GetPlayerTownNameAction::GotValidTownName);
}

StatefulAction::ActionResult GetPlayerTownNameAction::CheckResult(GameInstance*) {
  // The prompt is destroyed with all other screens if the connection is lost. Create it again, or the step would never
  // end.
  const bool isPromptGone = m_TownNamerInstance.Identity() && !m_TownNamerInstance;
  if (!m_haveValidTownName && isPromptGone) GetTownName();
  return m_haveValidTownName ? Succeeded : InProgress;
}

void GetPlayerTownNameAction::GotValidTownName(const std::string& a_name) {
  const std::string name = a_name;  // a copy, since CleanUp closes the prompt that owns a_name
  CleanUp();
  if (TutorialManager* tutorials = TutorialManager::Instance()) {
    Destroy(tutorials->Owner().Get<BlockWorldInteractionBehavior>());
  }
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) {
    const TownClientManager* towns = TownClientManager::Instance();
    bar->DisplayTownName(name);
    bar->ShowTownName(towns && towns->TownMode() == TownMode::Home && !Screens::IsMapOpen(), true);
  }
  if (TownInstance* town = Current::PlayerTown()) {
    town->Data->TownName = name;
    const auto action = New<CommitTownNameAction>();
    action->m_name = name;
    ServerActionManager::SendAction(action);
  }
  m_haveValidTownName = true;
}

// Closes the prompt. It would no longer have a listener, and would cover the tutorial when that is started again.
void GetPlayerTownNameAction::CleanUp() {
  TownNamer::NameCreated.Remove(this, &GetPlayerTownNameAction::GotValidTownName);
  if (const auto prompt = std::exchange(m_TownNamerInstance, nullptr)) prompt->CloseUI(true);
}

}  // namespace qorv
