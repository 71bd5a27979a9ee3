#include "ui/hud/ResourceBarPanel.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "assets/AssetCacher.h"
#include "client/ports/TownScreensPort.h"
#include "client/sound/AudioManager.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizedText.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/GameSettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/FadingText.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/icons/ImageSwapper.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/hud/ResourceSettings.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/shop/ShopShelf.h"

namespace qorv {

QORV_DESCRIBE(ResourceBarPanel) {
  QORV_FIELDS(m_animator, m_valueText, m_additionParent, m_additionTemplateTID, m_deductionTemplateTID, m_resIcon,
              m_resType, m_overlayCanvasGroup, m_resButton, m_clickAreaImage, m_updateToCurrentPlayerData,
              m_shopNotAvailableInCombat, m_plusGO, m_firstRevealTrigger, m_duration);
  QORV_METHODS(OpenStoreForResource);
}

Event<> ResourceBarPanel::OnResourceClicked;

namespace {

// Accelerates during the first half of the time and decelerates during the second.
float EaseInOut(float a_elapsed, float a_duration, float a_delta) {
  const float half = a_elapsed / (a_duration / 2);
  const float change = a_delta / 2;
  if (half < 1) return change * half * half * half;
  const float rest = half - 2;
  return change * (rest * rest * rest + 2);
}

// Returns which of the three collecting animations is played for this amount, or -1 to repeat the last one.
int32_t Tier(Enums::RTYPE a_type, int32_t a_amount) {
  switch (a_type) {
    case Enums::RTYPE::GOLD:
      return a_amount > 1000 ? 2 : a_amount > 100 ? 1 : 0;
    case Enums::RTYPE::TP:
    case Enums::RTYPE::DUST:
      return a_amount > 250 ? 2 : a_amount > 50 ? 1 : 0;
    default:
      return -1;
  }
}

}  // namespace

void ResourceBarPanel::SetResourceType(Enums::RTYPE a_type) {
  m_resType = a_type;
  ShowIcon();
}

void ResourceBarPanel::ShowIcon() {
  if (m_resType == Enums::RTYPE::NONE) return;
  SpriteDisplayData::UpdateImage(m_resIcon, GameSettings::Resources().GetResourceIcon(m_resType, true));
}

void ResourceBarPanel::ForceIcon(int32_t a_spriteTID) {
  SpriteDisplayData::UpdateImage(m_resIcon, a_spriteTID);
}

SceneObject* ResourceBarPanel::AttractionPoint() const {
  if (m_resIcon) return &m_resIcon->Owner();
  return m_overlayCanvasGroup ? &m_overlayCanvasGroup->Owner() : &Owner();
}

// --- Number ---

void ResourceBarPanel::ShowNumber(int32_t a_value) {
  UIUtils::SetMadlibArgs(m_valueText, "NUM", Value(a_value), true);
  m_currentTextValue = a_value;
}

void ResourceBarPanel::UpdateDisplay(int32_t a_value, bool a_lerp) {
  if (IsHeld()) return;
  a_lerp ? CountTo(a_value) : Show(a_value);
}

void ResourceBarPanel::Show(int32_t a_value) {
  m_countRoutine.Stop();
  ShowNumber(a_value);
  m_lastFinalTargetValue = a_value;
}

void ResourceBarPanel::CountTo(int32_t a_value) {
  m_countRoutine.Stop();
  const int32_t trueDelta = a_value - std::exchange(m_lastFinalTargetValue, a_value);
  if (a_value == m_currentTextValue || !Owner().Shown()) {
    ShowNumber(a_value);
  } else {
    m_countRoutine = Start(CountCR(m_currentTextValue, a_value, trueDelta));
  }
}

static void PlaySound(const char* a_group) {
  if (AudioManager* audio = AudioManager::Instance()) audio->Play(a_group);
}

Routine ResourceBarPanel::CountCR(int32_t a_start, int32_t a_final, int32_t a_trueDelta) {
  co_await NextFrame();
  const auto [lowest, highest] = std::minmax(a_start, a_final);
  if (a_trueDelta < 0) EmitChange(a_trueDelta);
  constexpr float c_betweenTicks = 0.09f;
  float elapsed = 0, nextTick = 0;
  do {
    if (elapsed >= nextTick) {
      PlaySound("UI_Count");
      nextTick = elapsed + c_betweenTicks;
    }
    elapsed += Clock::Step();
    const float eased = EaseInOut(elapsed, m_duration, static_cast<float>(a_final - a_start));
    const auto value = static_cast<int32_t>(std::floor(static_cast<double>(a_start) + eased));
    ShowNumber(std::clamp(value, lowest, highest));
    co_await NextFrame();
  } while (elapsed < m_duration);
  ShowNumber(a_final);
  PlaySound("UI_CountEnd");
  WorldRegionTownNameHUDUI::del_SAFEChanged.Raise();
}

// Displays the amount as a fading number at the bar.
void ResourceBarPanel::EmitChange(int32_t a_amount) {
  const int32_t tid = a_amount < 0 ? m_deductionTemplateTID : m_additionTemplateTID;
  if (a_amount == 0 || tid == 0 || !m_additionParent) return;
  auto* text = AssetCacher::Get().InstantiateComponent<FadingText>(tid, m_additionParent.Get());
  if (text) text->SetIntValue(a_amount, true);
}

// Returns no value for the currency of an event, because only the screen of the event knows the balance.
std::optional<int32_t> ResourceBarPanel::Balance() const {
  if (!m_updateToCurrentPlayerData) return m_finalUpdateValue;
  const PlayerData* player = PlayerData::Current();
  if (m_resType == Enums::RTYPE::NONE || !player || !player->Info) return std::nullopt;
  return player->Info->GetResourceBalance(m_resType);
}

void ResourceBarPanel::UpdateToBeCurrent(bool a_lerp) {
  const PlayerData* player = PlayerData::Current();
  if (!player || !player->Info) return;
  const std::optional<int32_t> balance = Balance();
  const int32_t value = balance.value_or(m_lastFinalTargetValue);
  // Only gains are held back. After a payment, the bar must display the remaining balance.
  const bool isPaid = m_updateToCurrentPlayerData && balance && value < m_currentTextValue;
  if (IsHeld() && isPaid) return a_lerp ? CountTo(value) : Show(value);
  UpdateDisplay(value, a_lerp);
}

void ResourceBarPanel::SetFinalUpdateValue(int32_t a_value) {
  if (!m_updateToCurrentPlayerData) m_finalUpdateValue = a_value;
}

std::shared_ptr<void> ResourceBarPanel::Hold() {
  if (std::shared_ptr<void> holders = m_holders.lock()) return holders;
  if (m_lastFinalTargetValue >= m_currentTextValue) m_countRoutine.Stop();  // a payment may continue to count down
  struct Holders {
    Ref<ResourceBarPanel> bar;
    ~Holders() {
      if (bar) bar->UpdateToBeCurrent(true);
    }
  };
  auto holders = std::make_shared<Holders>();
  holders->bar = this;
  m_holders = holders;
  return holders;
}

void ResourceBarPanel::ReleaseHolders() {
  m_holders.reset();
  m_lock = nullptr;
}

void ResourceBarPanel::LockChanges(bool a_lock) {
  m_lock = a_lock ? Hold() : nullptr;
  if (a_lock) m_countRoutine.Stop();
}

// --- Arriving icons ---

void ResourceBarPanel::TriggerIconPulse(int32_t a_amountToAdd) {
  const int32_t tier = Tier(m_resType, a_amountToAdd);
  if (tier >= 0) UIUtils::SetInteger(m_animator, "Tier", tier);
  UIUtils::SetTrigger(m_animator, "Collecting");
  if (a_amountToAdd <= 0) return;
  const int32_t sum = m_currentTextValue + a_amountToAdd;
  LockChanges(false);
  Show(std::min(sum, Balance().value_or(sum)));  // part of the gain may already have been spent
}

void ResourceBarPanel::TriggerCollectionCompleteAnimation(int32_t a_fullAmount) {
  LockChanges(false);
  if (a_fullAmount > 0) EmitChange(a_fullAmount);
  UpdateToBeCurrent(false);
  UIUtils::SetTrigger(m_animator, "CollectionComplete");
}

void ResourceBarPanel::TriggerRevealAnimation() {
  if (m_animator && m_animator->Running()) {
    m_revealNeeded = false;
    UIUtils::SetTrigger(m_animator, m_firstRevealTrigger);
  } else if (Owner().Shown()) {
    Start(RevealCR());
  } else {
    m_revealNeeded = true;
  }
}

Routine ResourceBarPanel::RevealCR() {
  if (!m_animator) co_return;
  co_await While([this] { return !m_animator->Running(); });
  UIUtils::SetTrigger(m_animator, m_firstRevealTrigger);
}

// --- Taps ---

void ResourceBarPanel::SetPlusBtnActive(bool a_active) {
  UIUtils::SetActive(m_plusGO, a_active);
}

void ResourceBarPanel::SetInteractable(bool a_interactable) {
  if (m_clickAreaImage) m_clickAreaImage->SetTakesHits(a_interactable);
  UIUtils::SetInteractive(m_resButton, a_interactable);
}

void ResourceBarPanel::OpenStoreForResource() {
  const WorldRegionTownNameHUDUI* topBar = Screens::TopBar();
  if (topBar && topBar->HiddenForCombat()) {
    HUDFloatyTxt::EmitFloatyTextFromObject(m_shopNotAvailableInCombat, &Owner(), Vector2(), 2,
                                           HUDFloatyTxt::MsgType::GENERIC_LIMITER);
    return;
  }
  if (TutorialManager::ActiveTutorial()) return;
  using Category = ShopShelf;
  TownScreensPort& town = TownScreensPort::Get();
  if (m_resType == Enums::RTYPE::DUST) town.OpenShop(Category::Dust, "CurrencyButton");
  if (m_resType == Enums::RTYPE::TP) town.OpenShop(Category::ToiletPaper, "CurrencyButton");
  if (m_resType == Enums::RTYPE::GOLD) town.OpenShop(Category::Gold, "CurrencyButton");
  OnResourceClicked.Raise();
}

// --- Lifecycle ---

void ResourceBarPanel::OnStarted() {
  ShowIcon();
  ShowNumber(m_currentTextValue);
}

void ResourceBarPanel::OnEnabled() {
  if (m_revealNeeded) TriggerRevealAnimation();
}

void ResourceBarPanel::OnDisabled() {
  StopAll();
  UpdateToBeCurrent(false);
}

// After it has been displayed above a popup, the bar may be slightly out of place.
void ResourceBarPanel::OnLateFrame() {
  if (Owner().ChildCount() == 0 || !m_overlayCanvasGroup) return;
  if (auto* rect = m_overlayCanvasGroup->Get<ScreenRect>()) rect->SetAt(Vector2());
}

QORV_DESCRIBE(ResourceCollectionText) {
  QORV_FIELDS(m_amountText, m_resImg);
}

void ResourceCollectionText::Init(int32_t a_amount, Enums::RTYPE a_type) {
  if (m_resImg) m_resImg->SetCurrentIndex(static_cast<int32_t>(a_type));
  if (a_amount >= 1 && m_amountText) {
    m_amountText->SetText("<size=48>+</size><size=60>" + std::to_string(a_amount) + "</size>");
  }
}

}  // namespace qorv
