#include "ui/tutorial/TutorialDialogPopup.h"

#include "client/input/InputManager.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "localisation/MaskableGraphic_Extension.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"

namespace qorv {

QORV_DESCRIBE(TutorialPopup) {}

QORV_DESCRIBE(TutorialDialogPopup) {
  QORV_FIELDS(m_animator, m_dialogText, m_speechPanel, m_topSpeechPanel, m_topDialogText, m_speakerPanel, m_speakerName,
              m_unitImage, m_characterPanel, m_leftArrow, m_rightArrow, m_dialogBuffferSpace, m_arrowTimeDelay);
  QORV_METHODS(CloseButtonHit);
}

std::string TutorialDialogPopup::sm_previousSpeakerName;

TutorialDialogPopup::TutorialDialogPopup() = default;
TutorialDialogPopup::~TutorialDialogPopup() = default;

void TutorialDialogPopup::InitDialog(Ref<LocalizationText> a_text, Ref<LocalizationText> a_speakerName,
                                     int32_t a_iconTID, bool a_closeOnScreenTap, Ref<MadlibBlock> a_madLibs,
                                     float a_delay) {
  SpriteDisplayData::UpdateImage(m_unitImage, a_iconTID);
  InitDialog(a_text, a_speakerName, a_madLibs);
  if (a_closeOnScreenTap) m_secondsUntilTap = a_delay;
  m_showsArrow = true;
  ShowArrows(false);
  StartDelays();
}

// A screen that covers the town deactivates the bubble, which stops its routines. They are started again here.
void TutorialDialogPopup::OnEnabled() {
  StartDelays();
}
void TutorialDialogPopup::OnDisabled() {
  InputManager::OnInputEvent.Remove(this, &TutorialDialogPopup::CloseEvent);
}
void TutorialDialogPopup::StartDelays() {
  if (m_secondsUntilTap) Start(WaitForReleaseCR(*m_secondsUntilTap));
  if (m_showsArrow) Start(ShowArrowsCR());
}

void TutorialDialogPopup::InitDialog(const Ref<LocalizationText>& a_text, const Ref<LocalizationText>& a_name,
                                     const Ref<MadlibBlock>& a_madLibs) {
  const Ref<Label>& shown = m_bMoveAbove ? m_topDialogText : m_dialogText;
  if (!a_text || a_text->Key().value_or("").empty()) {
    UIUtils::SetActive(shown, false);
    return;
  }
  MaskableGraphic_Extension::SetText(shown, a_text.Get(), m_bMoveAbove ? nullptr : a_madLibs.Get());
  const std::string speaker = a_name ? a_name->Text() : "";
  if (a_name && a_name->Key() != LocalizationText::NO_KEY) {
    MaskableGraphic_Extension::SetText(m_speakerName, a_name.Get());
  } else {
    UIUtils::SetActive(m_speakerPanel, false);
  }
  const bool goesOn = !sm_previousSpeakerName.empty() && sm_previousSpeakerName == speaker;
  if (m_animator) m_animator->Trigger(goesOn ? "tSmallGrow" : "tLargeGrow");
  sm_previousSpeakerName = speaker;
  Start(ResizeCR());
}

// The height of the text is known only after its layout.
Routine TutorialDialogPopup::ResizeCR() {
  co_await EndOfFrame();
  const auto space = static_cast<float>(m_dialogBuffferSpace);
  if (m_speechPanel && !m_bMoveAbove) {
    ScreenRect& panel = m_speechPanel->Place();
    panel.SetSizeDelta({panel.SizeDelta().x, m_dialogText->Place().Height() + space});
    Vector3 at = panel.Owner().LocalPosition();
    at.z = 0;
    panel.Owner().SetLocalPosition(at);
  } else if (m_topSpeechPanel) {
    ScreenRect& panel = m_topSpeechPanel->Place();
    const float height = m_topDialogText->Place().Height() + space;
    panel.SetSizeDelta({height, panel.SizeDelta().y});
    const ScreenRect* character = m_characterPanel ? m_characterPanel->Rect() : nullptr;
    const float top = character ? character->Area().y + character->Area().height : 0;
    panel.Owner().SetLocalPosition({panel.Owner().LocalPosition().x, height * 0.5f + top + 5, 0});
  }
}

Routine TutorialDialogPopup::ShowArrowsCR() {
  co_await Seconds(m_arrowTimeDelay);
  ShowArrows(true);
}
void TutorialDialogPopup::ShowArrows(bool a_show) {
  UIUtils::SetActive(m_leftArrow, m_flipped && a_show);
  UIUtils::SetActive(m_rightArrow, !m_flipped && a_show);
}

Routine TutorialDialogPopup::WaitForReleaseCR(float a_delay) {
  co_await Seconds(a_delay);
  co_await While([] { return InputManager::HasInstance() && InputManager::Instance()->IsTouchingScreen(); });
  InputManager::OnInputEvent.Add(this, &TutorialDialogPopup::CloseEvent);
}
void TutorialDialogPopup::CloseEvent(InputType a_type) {
  if (a_type != InputType::TouchUp) return;
  InputManager::OnInputEvent.Remove(this, &TutorialDialogPopup::CloseEvent);
  ClosePanel();
}
void TutorialDialogPopup::ClosePanel() {
  Destroy(&Owner());
}

void TutorialDialogPopup::Flip() {
  m_flipped = true;
  Owner().Turn(Vector3::Up, 180);
  for (const Ref<Label>& text : {m_dialogText, m_topDialogText, m_speakerName}) {
    if (text) text->Owner().Turn(Vector3::Up, 180);
  }
  if (!m_topDialogText) return;
  SceneObject& text = m_topDialogText->Owner();
  text.SetLocalPosition(Vector3(text.LocalPosition().x, -text.LocalPosition().y, text.LocalPosition().z));
}
void TutorialDialogPopup::MovePanelAbovePortrait() {
  m_bMoveAbove = true;
  UIUtils::SetActive(m_topSpeechPanel, true);
  UIUtils::SetActive(m_speechPanel, false);
}

}  // namespace qorv
