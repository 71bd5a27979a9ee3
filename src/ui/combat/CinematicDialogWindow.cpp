#include "ui/combat/CinematicDialogWindow.h"

#include "assets/AssetFactory.h"
#include "cinematics/stage/QorvCinematicsStage.h"
#include "client/sound/SoundGroup.h"
#include "engine/routines/Routine.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/Current.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/combat/CinematicHUDUI.h"
#include "ui/flow/FightScreens.h"

namespace qorv {

QORV_DESCRIBE(SpeechPanelLayout) {
  QORV_FIELDS(m_orientation, m_speechPanel, m_textControl, m_leftArrow, m_rightArrow, m_overrideRotation);
}
QORV_DESCRIBE(CinematicDialogWindow) {
  QORV_FIELDS(m_speedPanelLayouts, m_portraitControl, m_namePanel, m_nameText, m_continueButton, m_characterPanel,
              m_fadeBG, m_noPortraitTextParent, m_arrowTimeDelay, m_dialogBufferSpace, m_dialogAudioFadeTime,
              m_inputWaitTimeForNewWindow);
  QORV_METHODS(OnContinueButton, PlayEmoteSound);
}

// --- SpeechPanelLayout ---

SpeechPanelLayout::SpeechPanelLayout() = default;
SpeechPanelLayout::~SpeechPanelLayout() = default;

bool SpeechPanelLayout::Enabled() const {
  return m_speechPanel && m_speechPanel->Owner().Active();
}
void SpeechPanelLayout::SetEnabled(bool a_enabled) {
  UIUtils::SetActive(m_speechPanel, a_enabled);
}
void SpeechPanelLayout::SetText(const std::string& a_text) {
  if (m_textControl && !a_text.empty()) m_textControl->SetText(a_text);
}
void SpeechPanelLayout::ShowArrows(bool a_show) {
  UIUtils::SetActive(m_leftArrow, FlipArrow() && a_show);
  UIUtils::SetActive(m_rightArrow, !FlipArrow() && a_show);
}
ScreenRect* SpeechPanelLayout::SpeechPosition() const {
  return m_speechPanel ? &m_speechPanel->Place() : nullptr;
}

static void Turn(SceneObject& a_object, Vector3 a_degrees) {
  a_object.SetLocalRotation(a_object.LocalRotation() * Quaternion::FromEuler(a_degrees));
}
void SpeechPanelLayout::ApplyOverrideRotation(SceneObject& a_window, Label* a_nameText) {
  if (m_overrideRotation == Vector3::Zero) return;
  Turn(a_window, m_overrideRotation);
  if (m_textControl) Turn(m_textControl->Owner(), m_overrideRotation);
  if (a_nameText) Turn(a_nameText->Owner(), m_overrideRotation);
}

void SpeechPanelLayout::Resize(DialogPosition a_position, float a_dialogBufferSpace, float a_yOffset) {
  if (!m_speechPanel || !m_textControl) return;
  ScreenRect& bubble = m_speechPanel->Place();
  const Vector3 at = bubble.Owner().LocalPosition();
  const float height = a_dialogBufferSpace + m_textControl->Place().Height();
  if (m_orientation == DialogTextOrientation::Top_TailLeft) {  // this layout is rotated by 90 degrees
    constexpr float c_distance = 5;
    bubble.SetSize(Axis::Horizontal, height);
    bubble.Owner().SetLocalPosition({at.x, height * 0.5f + a_yOffset + c_distance, 0});
    return;
  }
  constexpr float c_highest = CinematicDialogWindow::MAX_TOP_DIALOG_TEXT_HEIGHT;
  constexpr float c_offset = CinematicDialogWindow::BASE_TOP_DIALOG_TEXT_OFFSET;
  const float before = bubble.Height();
  const bool isTooHigh = height > c_highest && QorvCinematicsStage::IsTop(a_position);
  const float down = isTooHigh ? height - c_highest + c_offset : 0;
  bubble.SetSize(Axis::Vertical, height);
  bubble.Owner().SetLocalPosition({at.x, at.y - ((before - height) * 0.5f + down), 0});
}

// --- CinematicDialogWindow ---

Ref<CinematicDialogWindow> CinematicDialogWindow::s_current;

CinematicDialogWindow::CinematicDialogWindow() = default;
CinematicDialogWindow::~CinematicDialogWindow() = default;

CinematicDialogWindow* CinematicDialogWindow::Current() {
  return s_current.Get();
}

static CinematicHUDUI* Hud() {
  return Screens::Fight() ? Screens::Fight()->CinematicHUD() : nullptr;
}

void CinematicDialogWindow::Init(QorvCinematicsStage& a_stage, const CinematicDialogEntry& a_dialog) {
  s_current = this;
  m_stage = &a_stage;
  UIUtils::SetActive(m_namePanel, !a_dialog.m_speakerName.empty());
  if (m_nameText && !a_dialog.m_speakerName.empty()) m_nameText->SetText(a_dialog.m_speakerName);
  const bool hasPortrait = a_dialog.m_portraitTID != 0;
  if (hasPortrait) SpriteDisplayData::UpdateImage(m_portraitControl, a_dialog.m_portraitTID);
  UIUtils::SetActive(m_fadeBG, hasPortrait);
  UIUtils::SetActive(m_characterPanel, hasPortrait);

  for (const Ref<SpeechPanelLayout>& layout : m_speedPanelLayouts) {
    layout->SetEnabled(false);
    if (!m_speechPanelLayout && layout->Orientation() == a_dialog.m_textOrientation) m_speechPanelLayout = layout;
  }
  // No layout has the requested orientation, so use the first one.
  if (!m_speechPanelLayout && !m_speedPanelLayouts.empty()) m_speechPanelLayout = m_speedPanelLayouts.front();
  if (m_speechPanelLayout) {
    m_speechPanelLayout->SetText(a_dialog.m_dialogText);
    m_speechPanelLayout->ApplyOverrideRotation(Owner(), m_nameText.Get());
    m_speechPanelLayout->ShowArrows(false);
    m_speechPanelLayout->SetEnabled(true);
    if (!hasPortrait) PlaceWithoutPortrait(a_dialog.m_position, a_dialog.m_textOrientation);
    PutNameOnBubble();
    if (m_speechPanelLayout->FlipArrow() && m_continueButton) {
      Turn(m_continueButton->Owner(), m_speechPanelLayout->OverrideRotation());
    }
  }
  Owner().SetLocalPosition(Owner().LocalPosition() + Vector3(a_dialog.m_offset.x, a_dialog.m_offset.y, 0));
  Start(ResizeCR(a_dialog.m_position));
  Start(WaitForInputCR());
  Start(ShowArrowsCR());

  for (const Ref<SpecificSoundGroup>& sound : a_dialog.m_sounds) {
    const bool isKnown = sound && !sound->GroupName().empty() &&
                         (sound->BankID() == 0 || AssetFactory::Get().IsAssetAvailable(sound->BankID()));
    if (isKnown) m_sounds.push_back(sound);
  }
  if (CinematicHUDUI* hud = Hud()) hud->ShowTapToContinue(true);
}

void CinematicDialogWindow::PlaceWithoutPortrait(DialogPosition a_position, DialogTextOrientation a_orientation) {
  ScreenRect* holder = m_noPortraitTextParent ? m_noPortraitTextParent->Rect() : nullptr;
  const ScreenRect* bubble = m_speechPanelLayout->SpeechPosition();
  if (!holder || !bubble) return;
  Vector2 at(-230, 0);
  if (a_orientation == DialogTextOrientation::Top) {
    at = {20, 20};
  } else if (a_orientation == DialogTextOrientation::Top_TailLeft) {
    at = {120, -200};
  } else if (QorvCinematicsStage::IsRight(a_position) == QorvCinematicsStage::IsRight(a_orientation)) {
    at = {a_position == DialogPosition::TopRight ? -192.0f : -120.0f, 0};
  }
  holder->SetAt(at);
  bubble->Owner().SetParent(&holder->Owner(), Keep::Local);
}

// Keeps the name upright, regardless of the rotation of the bubble.
void CinematicDialogWindow::PutNameOnBubble() {
  const ScreenRect* bubble = m_speechPanelLayout->SpeechPosition();
  if (!m_namePanel || !bubble) return;
  m_namePanel->SetParent(&bubble->Owner(), Keep::Local);
  m_namePanel->SetLocalScale(bubble->Owner().LocalScale());
  m_namePanel->SetLocalRotation(bubble->Owner().LocalRotation().Inverse());
  ScreenRect* name = m_namePanel->Rect();
  if (name && m_speechPanelLayout->Orientation() == DialogTextOrientation::Top_TailLeft) {
    // This bubble is rotated: its upper right corner is the upper left one on the screen.
    const Vector2 at = name->At();
    name->SetAnchors(Vector2::One, Vector2::One);
    name->SetAt({at.y, -at.x});
  }
}

Routine CinematicDialogWindow::WaitForInputCR() {
  co_await Seconds(m_inputWaitTimeForNewWindow);
  m_canAdvanceWindow = true;
}
Routine CinematicDialogWindow::ShowArrowsCR() {
  co_await Seconds(m_arrowTimeDelay);
  if (m_speechPanelLayout) m_speechPanelLayout->ShowArrows(true);
}
// Waits until the lines of the text have been laid out.
Routine CinematicDialogWindow::ResizeCR(DialogPosition a_position) {
  co_await EndOfFrame();
  const ScreenRect* face = m_characterPanel ? m_characterPanel->Rect() : nullptr;
  const float top = face ? face->Area().y + face->Area().height : 0;
  if (m_speechPanelLayout) m_speechPanelLayout->Resize(a_position, static_cast<float>(m_dialogBufferSpace), top);
}

void CinematicDialogWindow::OnContinueButton() {
  if (!m_stage || !m_canAdvanceWindow || !m_stage->IsActiveDialog(this)) return;
  m_stage->DismissActiveDialog();
  if (CinematicHUDUI* hud = Hud()) hud->ShowTapToContinue(false);
  for (const Ref<SpecificSoundGroup>& sound : m_sounds) sound->Stop(this, m_dialogAudioFadeTime);
  if (CombatManager* combat = Current::Combat()) combat->AdvancedCinematic();
}
void CinematicDialogWindow::PlayEmoteSound() {
  for (const Ref<SpecificSoundGroup>& sound : m_sounds) sound->Play(this);
}

// If the window is destroyed without a tap, the "tap to continue" prompt must be hidden, too.
void CinematicDialogWindow::OnDestroyed() {
  m_stage = nullptr;
  if (s_current.Peek() != this) return;
  s_current = nullptr;
  if (CinematicHUDUI* hud = Hud()) hud->ShowTapToContinue(false);
}

}  // namespace qorv
