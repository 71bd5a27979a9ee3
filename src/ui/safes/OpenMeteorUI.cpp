#include "ui/safes/OpenMeteorUI.h"

#include <array>
#include <map>

#include "analytics/marketing/QSMarketingManager.h"
#include "assets/AssetCacher.h"
#include "client/sound/SoundGroup.h"
#include "client/start/LoadTimer.h"
#include "engine/animation/Animator.h"
#include "engine/frame/FrameLoop.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/DMBoosterManager.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "store/offers/DMOfferManager.h"
#include "store/offers/DMOfferSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/offers/DMPreOfferUI.h"
#include "ui/safes/CrystalRewardEntry.h"
#include "ui/safes/LootRewardInfo.h"
#include "ui/safes/MeteorModelData.h"
#include "ui/safes/MeteorRewardEntry.h"

namespace qorv {

QORV_DESCRIBE(OpenMeteorUI) {
  QORV_FIELDS(m_animator, m_meteorModelData, m_meteorNodeA, m_meteorNodeB, m_meteorNodeC, m_meteorNodeD, m_meteorNodeE,
              m_meteorIntroSoundGroup, m_arrangement, m_titleText, m_goldText, m_dustText, m_gemsText);
  QORV_METHODS(Animator_MeteorIntro, Animator_TurnOffEmission, OnCloseButtonClicked, BackButtonClicked);
}

OpenMeteorUI::OpenMeteorUI() = default;
OpenMeteorUI::~OpenMeteorUI() = default;

Event<bool> OpenMeteorUI::OnShow;

bool OpenMeteorUI::IsOpen() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  return canvas && canvas->Owner().GetInChildren<OpenMeteorUI>();
}

// --- Opening ---

void OpenMeteorUI::OnStarted() {
  MeteorRewardEntry::OnAllArtifactsRevealed.Add(this, &OpenMeteorUI::OnMeteorArtifactsRevealed);
  MeteorRewardEntry::OnShowArtifactsDetails.Add(this, &OpenMeteorUI::OnShowArtifactDetails);
}

void OpenMeteorUI::Show(Ref<LootTableRewards> a_rewards, Ref<SafeTemplate> a_crate, std::function<void()> a_closed) {
  Show(New<LootRewardInfo>(std::move(a_rewards), std::move(a_crate)), std::move(a_closed));
}

void OpenMeteorUI::Show(Ref<LootRewardInfo> a_reward, std::function<void()> a_closed) {
  Show(std::vector<Ref<LootRewardInfo>>{std::move(a_reward)}, std::move(a_closed));
}

std::array<Ref<MeteorRewardEntry>, 5> OpenMeteorUI::Places() const {
  return {m_meteorNodeA, m_meteorNodeB, m_meteorNodeC, m_meteorNodeD, m_meteorNodeE};
}

void OpenMeteorUI::Show(std::vector<Ref<LootRewardInfo>> a_rewardInfos, std::function<void()> a_closed) {
  m_numMeteors = static_cast<int32_t>(a_rewardInfos.size());
  UIUtils::SetInteger(m_arrangement, "Meteors", m_numMeteors);
  ShowTitle(a_rewardInfos);
  ShowResources(a_rewardInfos);
  // For each number of meteors, the index of the meteor at the places A to E, or -1 for an empty place.
  static constexpr std::array<int, 5> c_layouts[] = {
      {-1, -1, 0, -1, -1}, {0, 1, -1, -1, -1}, {0, 1, 2, -1, -1}, {0, 1, -1, 2, 3}};
  if (m_numMeteors >= 1 && m_numMeteors <= int32_t{std::size(c_layouts)}) {
    const std::array<int, 5>& layout = c_layouts[a_rewardInfos.size() - 1];
    const auto places = Places();
    for (size_t i = 0; i < places.size(); ++i) {
      UIUtils::SetActive(places[i], layout[i] >= 0);
      if (layout[i] >= 0 && places[i] && m_meteorModelData) {
        places[i]->Init(*a_rewardInfos[static_cast<size_t>(layout[i])], *m_meteorModelData);
        if (places[i]->NumRewards() < 1) OnMeteorArtifactsRevealed();
      }
    }
  }
  LoadTimer::EndTimingLoadingEvent(LoadEvent::OpenMeteor);
  CheckForOffer();
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) {
    bar->ShowTownName(false, false);
    bar->ShowRankAndElo(false);
  }
  m_onClosed = std::move(a_closed);
}

void OpenMeteorUI::ShowTitle(const std::vector<Ref<LootRewardInfo>>& a_rewardInfos) {
  const SafeTemplate* crate = a_rewardInfos.size() == 1 ? a_rewardInfos.front()->CrateTemplate() : nullptr;
  UIUtils::SetActive(m_titleText, crate != nullptr);
  if (crate) UIUtils::SetText(m_titleText, crate->DisplayName);
}

// Shows the total resources from all meteors. Only artifacts have cards.
void OpenMeteorUI::ShowResources(const std::vector<Ref<LootRewardInfo>>& a_rewardInfos) {
  std::map<Enums::RTYPE, int32_t> amounts;
  for (const Ref<LootRewardInfo>& info : a_rewardInfos) {
    if (!info->LootRewards()) continue;
    for (const Ref<LootTableReward>& reward : info->LootRewards()->Rewards) {
      const auto* resource = As<ResourceReward>(reward.Get());
      if (resource) amounts[resource->ResourceType()] += resource->Amount;
    }
  }
  const std::pair<Enums::RTYPE, Ref<Visual>> texts[] = {
      {Enums::RTYPE::GOLD, m_goldText}, {Enums::RTYPE::DUST, m_dustText}, {Enums::RTYPE::TP, m_gemsText}};
  for (const auto& [type, text] : texts) {
    if (!text) continue;
    text->Owner().Parent()->SetActive(amounts[type] > 0);
    UIUtils::SetMadlibArgs(text, "NUM", amounts[type], true);
  }
}

// --- Offer after ten common artifacts ---

void OpenMeteorUI::CheckForOffer() {
  constexpr size_t c_common = 1;
  const PlayerData* player = PlayerData::Current();
  const CrystalInventory* crystals = player && player->Info ? player->Info->CrystalInventory.Get() : nullptr;
  if (!crystals || crystals->TotalCrystalsCollected().size() <= c_common) return;
  const int32_t collected = crystals->TotalCrystalsCollected()[c_common];  // includes up to 6 from this meteor
  if (collected < 10 || collected > 16) return;
  if (QSMarketingManager* marketing = QSMarketingManager::Instance()) marketing->PostEvent("TenCommonArtifacts");
  Start(CheckForOfferCR());
}

Routine OpenMeteorUI::CheckForOfferCR() {
  for (int retries = 2; !HasDMOffer() && retries > 0; --retries) {
    co_await Seconds(1);
    QSMarketingManager* marketing = QSMarketingManager::Instance();
    if (!marketing) co_return;
    marketing->CheckForDMOffers();
    marketing->UpdateCatalog();
  }
}

bool OpenMeteorUI::HasDMOffer() {
  const DMOfferManager* offers = DMOfferManager::Instance();
  const std::string offer = offers ? offers->GetUnviewedOfferId() : std::string();
  if (!offer.empty()) m_boosterTemplate = DMBoosterManager::Get().GetBoosterFromOfferId(offer);
  return !offer.empty() && m_boosterTemplate;
}

// --- Artifacts ---

void OpenMeteorUI::OnMeteorArtifactsRevealed() {
  --m_numMeteors;
  if (m_numMeteors <= 0) UIUtils::SetTrigger(m_animator, "finished");
}

void OpenMeteorUI::OnShowArtifactDetails(CrystalRewardEntry* a_view) {
  UIManager* screens = UIManager::Instance();
  if (!a_view || !screens) return;
  m_lastCrystalClicked = a_view;
  m_crystalInspectionUI = screens->OpenUI<CrystalInspectionUI>(GameSettings::Screens().CrystalInspectionTID());
  if (!m_crystalInspectionUI) return;
  // Later siblings are drawn on top, so the details need the same parent as this screen.
  m_crystalInspectionUI->Owner().SetParent(Owner().Parent(), Keep::Local);
  m_crystalInspectionUI->Owner().MoveLast();
  m_crystalInspectionUI->UpdateView(a_view->CrystalInstance(), Enums::Position::Center);
  // UIManager reuses closed screens: this one may already have the subscription.
  m_crystalInspectionUI->del_CrystalSold.Remove(this, &OpenMeteorUI::OnCrystalSold);
  m_crystalInspectionUI->del_CrystalSold.Add(this, &OpenMeteorUI::OnCrystalSold);
}

void OpenMeteorUI::OnCrystalSold(CrystalInspectionUI* /*a_ui*/) {
  UIUtils::SetActive(m_lastCrystalClicked, false);
  // When this screen closes, the crystals of all cards fly to the arsenal.
  if (m_lastCrystalClicked) m_lastCrystalClicked->UpdateView(Ref<CrystalInstance>(), 0);
}

void OpenMeteorUI::TutorialDisableCallbacks() {
  for (const Ref<MeteorRewardEntry>& place : Places()) {
    if (place) place->TutorialDisableCallbacks();
  }
}

void OpenMeteorUI::Animator_MeteorIntro(int32_t /*a_index*/) {
  if (m_meteorIntroSoundGroup) m_meteorIntroSoundGroup->Play();
}

void OpenMeteorUI::Animator_TurnOffEmission() {
  for (const Ref<MeteorRewardEntry>& place : Places()) {
    if (place) place->TurnOffEmission();
  }
}

// --- Closing ---

void OpenMeteorUI::SetSkipClose(bool a_skips) {
  m_skipClose = a_skips;
}

void OpenMeteorUI::OnCloseButtonClicked() {
  const auto close = [self = Ref(this)] {
    if (!self) return;
    self->m_skipClose ? self->SkipCloseExit() : self->OnDMOfferScreenClosed();
  };
  MainUICanvas* canvas = m_boosterTemplate ? MainUICanvas::Instance() : nullptr;
  auto* offer =
      canvas ? canvas->LoadAndInstantiateTID<DMPreOfferUI>(DMOfferSettings::Current()->PreDMOfferUITID()) : nullptr;
  offer ? offer->Init(*m_boosterTemplate, close) : close();
}

void OpenMeteorUI::OnDMOfferScreenClosed() {
  DestroySelf();
}

void OpenMeteorUI::BackButtonClicked() {
  m_skipClose ? SkipCloseExit() : DestroySelf();
}

void OpenMeteorUI::SkipCloseExit() {
  if (del_fadeBeginCallback) del_fadeBeginCallback(false);
  if (del_fadeOutPeak) del_fadeOutPeak();
  OnShow.Raise(false);
}

void OpenMeteorUI::OnDestroyed() {
  if (FrameLoop::Quitting()) return;  // the callbacks may use managers that no longer exist
  SkipCloseExit();
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->EvaluateNameplateState();
  if (m_onClosed) m_onClosed();
}

// --- Precaching ---

RoutineHandle OpenMeteorUI::PrecacheMeteorRewardViewAssets() {
  int32_t card = 0;
  for (const Ref<MeteorRewardEntry>& place : Places()) {
    if (place && card == 0) card = place->CrystalRewardEntryTID();
  }
  std::vector<int32_t> effects;
  if (m_meteorModelData) effects = m_meteorModelData->GlowFXTIDs();
  return Runnable::Run(PrecacheCR(std::move(effects), card), "PrecacheMeterRewardViewAssets");
}

// Static, because the screen may be a template, and templates cannot run routines.
Routine OpenMeteorUI::PrecacheCR(std::vector<int32_t> a_effects, int32_t a_card) {
  AssetCacher::Get().CacheAssetsAsync(std::move(a_effects));
  if (a_card == 0) co_return;
  struct Progress final : Object {
    bool isDone = false;
  };
  const Ref<Progress> progress = New<Progress>();
  const auto finish = [progress] { progress->isDone = true; };
  const auto cacheReveals = [finish](EngineObject* a_object) {
    const auto* tree = As<SceneObject>(a_object);
    const auto* loaded = tree ? tree->Get<CrystalRewardEntry>() : nullptr;
    if (loaded) {
      AssetCacher::Get().CacheAssetsAsync(loaded->RevealFX(), 1, finish);
    } else {
      finish();
    }
  };
  Runnable::Run(AssetCacher::Get().CacheAssetAsync(a_card, 1, cacheReveals), "PrecacheArtifactViewEntry");
  co_await While([&] { return !progress->isDone; });
}

}  // namespace qorv
