// The balance of one resource, as an icon and a number that counts to the current value. While the bar is held, it
// ignores gains, so that arriving icons can increase it step by step. A tap opens the shop.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/types/Enums.h"
#include "localisation/LocalizationText.h"

namespace qorv {

class Animator;
class Button;
class FadeGroup;
class LocalizedText;
class Picture;

class ResourceBarPanel final : public Component {
  QORV_TYPE(ResourceBarPanel, Component)
 public:
  static Event<> OnResourceClicked;

  Enums::RTYPE ResourceType() const { return m_resType; }
  void SetResourceType(Enums::RTYPE a_type);
  int32_t CurrentTextValue() const { return m_currentTextValue; }
  SceneObject* AttractionPoint() const;  // the target of showers
  const Ref<FadeGroup>& OverlayCanvasGroup() const { return m_overlayCanvasGroup; }

  void UpdateDisplay(int32_t a_value, bool a_lerp);
  void UpdateToBeCurrent(bool a_lerp);
  void SetFinalUpdateValue(int32_t a_value);
  void Show(int32_t a_value);  // also while the bar is held; for the code that displays the gain

  // Holds the bar until all copies of the returned pointer are destroyed. Then the bar counts to the balance. For the
  // bars of ResourceHUD, use BarHold instead.
  std::shared_ptr<void> Hold();
  bool IsHeld() const { return !m_holders.expired(); }
  void ReleaseHolders();          // call this if the gains will not arrive
  void LockChanges(bool a_lock);  // for callers that cannot keep the pointer; arriving icons end it

  void TriggerIconPulse(int32_t a_amountToAdd);
  void TriggerCollectionCompleteAnimation(int32_t a_fullAmount);
  void TriggerRevealAnimation();
  void SetPlusBtnActive(bool a_active);
  void SetInteractable(bool a_interactable);
  void ForceIcon(int32_t a_spriteTID);

  // Called by name from .tree and .graph files.
  void OpenStoreForResource();
  void AddMoneyButtonClicked() {}
  void Animator_OnCollectionCompleteExit() {}

  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;

 private:
  std::optional<int32_t> Balance() const;
  void ShowIcon();
  void ShowNumber(int32_t a_value);
  void CountTo(int32_t a_value);
  Routine CountCR(int32_t a_start, int32_t a_final, int32_t a_trueDelta);
  void EmitChange(int32_t a_amount);
  Routine RevealCR();

  // Set by the .tree file.
  Ref<Animator> m_animator;
  Ref<LocalizedText> m_valueText;
  Ref<SceneObject> m_additionParent;
  int32_t m_additionTemplateTID = 0;
  int32_t m_deductionTemplateTID = 0;
  Ref<Picture> m_resIcon;
  Enums::RTYPE m_resType = Enums::RTYPE::NONE;
  Ref<FadeGroup> m_overlayCanvasGroup;
  Ref<Button> m_resButton;
  Ref<Picture> m_clickAreaImage;
  bool m_updateToCurrentPlayerData = true;
  Ref<LocalizationText> m_shopNotAvailableInCombat = New<LocalizationText>("Combat", "ShopNotAvailableInCombat");
  Ref<SceneObject> m_plusGO;
  std::string m_firstRevealTrigger = "FirstReveal";
  float m_duration = 1;

  int32_t m_currentTextValue = 0;
  int32_t m_lastFinalTargetValue = 0;
  int32_t m_finalUpdateValue = 0;
  std::weak_ptr<void> m_holders;
  std::shared_ptr<void> m_lock;
  bool m_revealNeeded = false;
  RoutineHandle m_countRoutine;
};

class ImageSwapper;
class Label;
// An amount that was collected, with a plus sign.
class ResourceCollectionText final : public Component {
  QORV_TYPE(ResourceCollectionText, Component)
 public:
  void Init(int32_t a_amount, Enums::RTYPE a_type);

 private:
  // Set by the .tree file.
  Ref<Label> m_amountText;
  Ref<ImageSwapper> m_resImg;
};

}  // namespace qorv
