#include "ui/missions/QuestPrompt.h"

#include "client/start/LoadTimer.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "platform/tasks/Runnable.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/game/Current.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/units/CitizenInstance.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/QuestPanel.h"

namespace qorv {

QORV_DESCRIBE(QuestPrompt) {
  QORV_FIELDS(m_completion);
  QORV_METHODS(OnClick);
}

QuestPrompt::QuestPrompt() = default;
QuestPrompt::~QuestPrompt() = default;

void QuestPrompt::SetCitizen(CitizenInstance* a_citizen) {
  m_instance = a_citizen;
}

// Compensates for the scale of the citizen's model, so that all markers have the same size.
void QuestPrompt::OnStarted() {
  const SceneObject* parent = Owner().Parent();
  const float scale = parent ? parent->WorldScale().x : 1;
  if (scale != 0) Owner().SetLocalScale(Vector3(1, 1, 1) * (Owner().LocalScale().x / scale));
}

bool QuestPrompt::HasRoomForReward(const QuestTemplate& a_quest) {
  const PlayerData* player = PlayerData::Current();
  return a_quest.RewardType != QuestTemplate::QuestRewardType::SAFE || !player || !player->Info->Locksmith->IsFull();
}

void QuestPrompt::OnClick() {
  const Ref<QuestTemplate> quest =
      m_instance ? QuestManager::Get().GetQuestTemplate(m_instance->Data->CurrentQuestID) : nullptr;
  if (!quest) return;
  if (!HasRoomForReward(*quest)) {
    const MainUICanvas* canvas = MainUICanvas::Instance();
    HUDFloatyTxt::EmitFloatyText(New<LocalizationText>("Locksmith", "UnableToStartQuest"),
                                 canvas ? canvas->WorldToCanvas(Owner().Position()) : Vector3(), 2,
                                 HUDFloatyTxt::MsgType::GENERIC_LIMITER);
  } else if (quest->m_skipIntroPanel) {
    LoadTimer::BeginTimingLoadEvent(LoadEvent::QuestPOI);
    Runnable::Run(AttackCR(quest, m_instance->TemplateID()), "AttackQuestCR");
  } else if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) {
    if (QuestPanel* panel = bar->ShowQuestPanel()) panel->SetupPanel(m_instance.Get(), quest.Get());
  }
}

Routine QuestPrompt::AttackCR(Ref<QuestTemplate> a_quest, int32_t a_citizenID) {
  LoadingScreen::Show();
  co_await Through(LoadingScreen::WaitUntilShownCR());
  if (CombatManager* combat = Current::Combat()) combat->AttackQuestPOI(a_quest, a_citizenID);
}

}  // namespace qorv
