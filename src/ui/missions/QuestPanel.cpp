#include "ui/missions/QuestPanel.h"

#include "client/combat/CreateCitizenObject.h"
#include "client/combat/UnitAnimParams.h"
#include "client/combat/UnitOffsetSettings.h"
#include "client/combat/UnitRenderBehavior.h"
#include "client/input/InputManager.h"
#include "client/sound/QuestVoice.h"
#include "client/start/LoadTimer.h"
#include "client/town/TownClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "engine/screen/Layers.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScrollView.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "platform/scene/GameObject_Extension.h"
#include "platform/tasks/Runnable.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/currency/TransactionID.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/POIData.h"
#include "simulation/world/POITemplate.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/flow/FullScreenUI.h"
#include "ui/hud/BlockWorldInteractionBehavior.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/QuestPrompt.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {

QORV_DESCRIBE(QuestPanel) {
  QORV_FIELDS(m_animator, m_nameField, m_stars, m_descriptionScrollRect, m_descriptionText, m_buttonText,
              m_unitAttachPoint, m_secondaryUnitAttachPoint, m_crateImage, m_closeButton, m_continueButton, m_collectLT,
              m_startLT);
  QORV_METHODS(StartButtonClicked, CloseButtonClicked, Close);
}

static constexpr int32_t c_citizenWithSecondUnit = 19;
static constexpr int32_t c_starsWithoutPoint = 3;
static constexpr float c_secondsOfLayout = 1;

QuestPanel::QuestPanel() = default;
QuestPanel::~QuestPanel() = default;

// --- Content ---

void QuestPanel::SetupPanel(CitizenInstance* a_citizen, QuestTemplate* a_questTemplate) {
  m_quest = a_questTemplate;
  const bool isCompleted = a_citizen->Data->QuestCompleted();
  UIUtils::SetText(m_nameField, m_quest->DisplayName);
  UIUtils::SetText(m_descriptionText, isCompleted ? m_quest->EndText : m_quest->StartText);
  UIUtils::SetText(m_buttonText, isCompleted ? m_collectLT : m_startLT);
  UIUtils::SetActive(m_closeButton, !isCompleted);
  ShowStars();
  using enum QuestTemplate::QuestRewardType;
  const bool isSafe = m_quest->RewardType == CRATE || m_quest->RewardType == SAFE;
  const SafeTemplate* safe = isSafe ? SafeManager::Find(m_quest->Reward) : nullptr;
  if (safe) SpriteDisplayData::UpdateImage(m_crateImage, safe->GetIcon());
  ShowCitizen(*a_citizen->Data);
  QuestVoice::Preload(*m_quest);

  if (TownInstance* town = Current::PlayerTown()) town->HideTownNotifications();
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) {
    bar->ShowTownName(false, true);
    bar->SetButtonVisibility(false);
  }
  if (auto* blocker = Get<BlockWorldInteractionBehavior>()) {
    blocker->OnHideCallback = [this] { CloseButtonClicked(); };
  }
  Start(ScrollToTopCR());
  if (InputManager* input = InputManager::Instance()) {
    input->DeselectCurrentObject();
    input->GiveFocus(this);
  }
}

static int32_t StarsNeeded(const QuestTemplate& a_quest) {
  const Ref<TemplateObject> list = GameSettings::Game().POIInfoListTemplate();
  const auto* points = dynamic_cast<const POIInfoListTemplate*>(list.Get());
  POITemplate* point = points ? points->GetPOIInfo(a_quest.POI) : nullptr;
  return point && point->POIData() ? point->POIData()->MinStarsForVictory() : c_starsWithoutPoint;
}

void QuestPanel::ShowStars() {
  const auto count = static_cast<int32_t>(m_stars.size()) / 2;
  const int32_t needed = count > 0 ? StarsNeeded(*m_quest) : 0;
  for (int32_t i = 0; i < count; ++i) {
    UIUtils::SetActive(m_stars[static_cast<size_t>(i)], needed > i);
    UIUtils::SetActive(m_stars[static_cast<size_t>(i + count)], needed <= i);
  }
}

void QuestPanel::ShowCitizen(const CitizenData& a_citizen) {
  UnitTemplate* unit = a_citizen.Template();
  if (!m_unitAttachPoint || !unit) return;
  m_citizenGO = ShowUnit(*unit, m_unitAttachPoint, true);
  const Ref<UnitTemplate> second =
      a_citizen.TemplateID() == c_citizenWithSecondUnit ? unit->GetSecondaryUnit() : nullptr;
  if (second && m_secondaryUnitAttachPoint) m_secondaryCitizenGO = ShowUnit(*second, m_secondaryUnitAttachPoint, false);
}

Ref<UnitOffsetSettings> QuestPanel::ShowUnit(UnitTemplate& a_unit, const Ref<SceneObject>& a_place, bool a_isCitizen) {
  const Ref<UnitOffsetSettings> model = CreateCitizenObject(a_unit, a_place.Get(), true, !a_isCitizen, false);
  if (!model) return nullptr;
  GameObject_Extension::SetLayerRecursive(&model->Owner(), Layers::Find("UI"));
  a_place->SetActive(true);
  Start(PlayIdleCR(model->ObjectAnimator()));
  model->Owner().SetLocalPosition(model->m_questOffset);
  model->Owner().SetLocalAngles(model->m_questRotationOffset);
  a_place->SetLocalScale(model->m_questScale);
  UnitRenderBehavior::SetupShadowForUIRendering(*model, {});
  model->SetupFXForUIRendering();
  return model;
}
Routine QuestPanel::PlayIdleCR(Ref<Animator> a_animator) {
  co_await While([&] { return a_animator && !a_animator->Ready(); });
  UIUtils::Play(a_animator, UnitAnimParams::INSPECTIDLEANIM);
}

// The layout of the text in the first frames would otherwise leave the view scrolled to its middle.
Routine QuestPanel::ScrollToTopCR() {
  const double end = Clock::Real() + c_secondsOfLayout;
  while (m_descriptionScrollRect && Clock::Real() < end) {
    m_descriptionScrollRect->SetPositionY(1);
    co_await NextFrame();
  }
}

static void ShowTownAgain() {
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) {
    bar->HideForCombat(false);
    bar->ShowTownName(true, true);
    bar->SetButtonVisibility(true);
  }
  if (TownInstance* town = Current::PlayerTown()) town->RefreshTownNotifications();
}

// --- Buttons ---

// Must be called for each use: when the player is reloaded, the town gets new citizens.
static CitizenData* FindCitizen(const QuestTemplate& a_quest) {
  const TownInstance* town = Current::PlayerTown();
  return town && town->Data ? town->Data->GetCitizenDataByID(a_quest.CitizenID) : nullptr;
}

void QuestPanel::StartButtonClicked() {
  if (m_isClosed || !m_quest) return;
  const CitizenData* citizen = FindCitizen(*m_quest);
  if (citizen && citizen->QuestCompleted()) {
    Close();
    ShowTownAgain();
    Collect();
  } else if (QuestPrompt::HasRoomForReward(*m_quest)) {
    StartQuest();
  } else {
    HUDFloatyTxt::EmitFloatyTextFromObject(New<LocalizationText>("Locksmith", "UnableToStartQuest"),
                                           m_continueButton.Get(), {}, 2, HUDFloatyTxt::MsgType::GENERIC_LIMITER);
  }
}

void QuestPanel::StartQuest() {
  if (std::exchange(m_isStarting, true)) return;
  UIUtils::SetTrigger(m_animator, "Close");
  LoadTimer::BeginTimingLoadEvent(LoadEvent::QuestPOI);
  LoadingScreen::Show();
  Runnable::Run(StartQuestCR(this, m_quest), "StartQuestCR");
}
Routine QuestPanel::StartQuestCR(Ref<QuestPanel> a_panel, Ref<QuestTemplate> a_quest) {
  co_await Through(LoadingScreen::WaitUntilShownCR());
  if (TownClientManager* town = TownClientManager::Instance()) town->SetIsLoadingTown(true);
  if (a_panel) {
    if (auto* fullScreen = a_panel->Get<FullScreenUI>()) fullScreen->SetManageInTownButtons(false);
    a_panel->Close();
  }
  if (CombatManager* combat = Current::Combat()) combat->AttackQuestPOI(a_quest, a_quest->CitizenID);
}

void QuestPanel::Collect() {
  const auto info = PurchaseInfo::Booked(LedgerReason::Reward);
  info->transactionReferenceNumber = GenerateTransactionID();
  info->gameDetails = "Collect quest rewards for citizen ID:" + std::to_string(m_quest->CitizenID);
  const auto event = New<GameEventParticipant>(Current::Game());
  event->AddData(New<LootTablePurchaseData>(info));
  using enum QuestTemplate::QuestRewardType;
  switch (m_quest->RewardType) {
    case XP:
      New<XPReward>(m_quest->Reward)->GrantReward(*event);
      break;
    case GOLD:
      New<ResourceReward>(Enums::RTYPE::GOLD, m_quest->Reward)->GrantReward(*event);
      break;
    case TP:
      New<ResourceReward>(Enums::RTYPE::TP, m_quest->Reward)->GrantReward(*event);
      break;
    case CRATE:
      CollectCrate(m_quest);
      break;
    case SAFE:
    case NONE:
      break;
  }
}

static void HidePrompt(const QuestTemplate& a_quest) {
  const TownInstance* town = Current::PlayerTown();
  if (!town) return;
  for (const Ref<CitizenInstance>& citizen : town->ActiveCitizens()) {
    if (citizen->TemplateID() == a_quest.CitizenID) citizen->HideQuestPrompt();
  }
}

// Static because the panel no longer exists when the response arrives.
void QuestPanel::CollectCrate(const Ref<QuestTemplate>& a_quest) {
  const Ref<SafeTemplate> safe = SafeManager::Find(a_quest->Reward);
  if (!safe || std::exchange(WaitingForCrateResponse, true)) return;
  SafeOpenUI::OpenSafePreview(safe->OpenSafePrefabType);
  const auto crate = New<CrateData>(*safe, a_quest->Level);
  crate->GetRewards(CrateData::StorageLocation::None, -1, [=](LootTableRewards* a_rewards) {
    WaitingForCrateResponse = false;
    GameInstance* game = Current::Game();
    if (!a_rewards || !game || !game->Player) {
      SafeOpenUI::CloseSafeOpen();
      return;
    }
    HidePrompt(*a_quest);
    game->Player->MarkQuestComplete(*a_quest);
    if (CitizenData* citizen = FindCitizen(*a_quest)) citizen->FindNextQuest(*game);
    SafeOpenUI::OpenSafeOpen(a_rewards, safe, nullptr, safe->OpenSafePrefabType, -1);
    if (game->PlayerTown) game->PlayerTown->RefreshTownNotifications();
  });
}

void QuestPanel::CloseUI(bool /*a_force*/) {
  CloseButtonClicked();
}
void QuestPanel::CloseButtonClicked() {
  if (m_isClosed || m_isStarting) return;
  Close();
  ShowTownAgain();
}
void QuestPanel::Close() {
  if (std::exchange(m_isClosed, true)) return;
  if (InputManager::HasInstance()) InputManager::Instance()->UIClosed(this);
  if (m_citizenGO) Destroy(&m_citizenGO->Owner());
  Destroy(&Owner());
}
bool QuestPanel::IsOpen() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  const QuestPanel* panel = canvas ? canvas->Owner().GetInChildren<QuestPanel>() : nullptr;
  return panel && !panel->m_isClosed;
}

}  // namespace qorv
