#include "ui/army/SpeechBubbleUI.h"

#include "assets/AssetCacher.h"
#include "client/input/InputManager.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Display.h"
#include "engine/screen/Input.h"
#include "engine/screen/Layout.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "localisation/MadlibBlock.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/layout/KeepInParent.h"

namespace qorv {

QORV_DESCRIBE(SpeechBubbleUI) {
  type.Implements<IQorvUIFocus>();
  QORV_FIELDS(m_background, m_icon, m_titleText, m_descriptionText, m_animator, m_parentTag, m_layoutGroup,
              m_chatBubbleTopSprite, m_chatBubbleBottomSprite, m_xInsetValue, m_yInsetValue, m_iconPadding,
              m_topLeftPadding, m_topRightPadding, m_bottomLeftPadding, m_bottomRightPadding);
  QORV_METHODS(Animator_OnExpandComplete);
  type.Method("Animator_OnCloseComplete", &Self::Animator_OnCloseComplete).With(New<AwaitedCall>());
}

Ref<SpeechBubbleUI> SpeechBubbleUI::sm_genericSpeechBubbleUI;

SpeechBubbleUI::SpeechBubbleUI() = default;
SpeechBubbleUI::~SpeechBubbleUI() = default;

void SpeechBubbleUI::EmitSpeechBubblePopup(ScreenRect* a_parent, bool a_topJustified, bool a_rightJustified,
                                           const Ref<LocalizationText>& a_titleText,
                                           const Ref<LocalizationText>& a_descText, const Ref<Sprite>& a_icon,
                                           const Ref<MadlibBlock>& a_descMadLib) {
  Ref<SpeechBubbleUI>& bubble = sm_genericSpeechBubbleUI;
  if (!bubble) {
    const int32_t id = GameSettings::Screens().SpeechBubbleUITID();
    bubble = AssetCacher::Get().InstantiateComponent<SpeechBubbleUI>(id);
  }
  if (!bubble) {
    HUDFloatyTxt::EmitFloatyTextFromObject(a_descText, &a_parent->Owner(), {}, 2,
                                           HUDFloatyTxt::MsgType::GENERIC_LIMITER);
  } else if (bubble->m_parentRect == a_parent || bubble->m_leftByTouch == a_parent) {
    bubble->Close();
    bubble->m_leftByTouch = nullptr;
  } else {
    bubble->Owner().SetActive(false);  // restarts the animation
    bubble->Owner().SetActive(true);
    bubble->Init(a_parent, a_topJustified, a_rightJustified, a_titleText, a_descText, a_icon, a_descMadLib);
  }
}

void SpeechBubbleUI::Init(ScreenRect* a_location, bool a_topJustified, bool a_rightJustified,
                          const Ref<LocalizationText>& a_titleText, const Ref<LocalizationText>& a_descText,
                          const Ref<Sprite>& a_icon, const Ref<MadlibBlock>& a_descMadLib) {
  m_parentRect = a_location;
  m_closing = false;
  const std::vector<SceneObject*> parents =
      m_parentTag.empty() ? std::vector<SceneObject*>() : Scenes::AllWithTag(m_parentTag);
  if (!parents.empty()) Owner().SetParent(parents.front(), Keep::Local);

  UIUtils::SetActive(m_icon, a_icon != nullptr);
  if (m_icon && a_icon) m_icon->SetSprite(a_icon);
  UIUtils::SetText(m_titleText, a_titleText);
  UIUtils::SetActive(m_descriptionText, a_descText != nullptr);
  if (a_descText) UIUtils::SetText(m_descriptionText, a_descText, a_descMadLib);
  Place(*a_location, a_topJustified, a_rightJustified);
  if (InputManager::HasInstance()) InputManager::Instance()->GiveFocus(this);
}

void SpeechBubbleUI::Place(const ScreenRect& a_location, bool a_topJustified, bool a_rightJustified) {
  const std::array<Vector3, 4> corners = a_location.Corners();
  const Vector3 left = a_topJustified ? corners[1] : corners[0];
  const Vector3 right = a_topJustified ? corners[2] : corners[3];
  Owner().SetPosition((left + right) * 0.5f);
  Owner().SetRotation(a_location.Owner().Rotation());
  if (m_background) {
    m_background->SetSprite(a_topJustified ? m_chatBubbleTopSprite : m_chatBubbleBottomSprite);
    // Mirrored, so that the bubble points the other way.
    m_background->Owner().SetLocalScale({a_rightJustified ? -1.0f : 1.0f, 1, 0});
  }
  if (!m_layoutGroup) return;

  Insets padding = a_topJustified ? (a_rightJustified ? m_topRightPadding : m_topLeftPadding)
                                  : (a_rightJustified ? m_bottomRightPadding : m_bottomLeftPadding);
  if (m_icon && m_icon->Owner().Active()) padding.left += static_cast<float>(m_iconPadding);
  m_layoutGroup->SetPadding(padding);
  ScreenRect& content = *m_layoutGroup->Owner().Rect();
  const Vector2 corner{a_rightJustified ? 0.0f : 1.0f, a_topJustified ? 0.0f : 1.0f};
  content.SetAnchors(corner, corner);
  content.SetPivot(corner);
  content.Owner().SetLocalPosition(
      {a_rightJustified ? -m_xInsetValue : m_xInsetValue, a_topJustified ? -m_yInsetValue : m_yInsetValue, 0});
  Layout::RebuildNow(content);  // its texts have changed
  const Vector3 inset = content.Owner().LocalPosition();
  Rect seen = content.Area();
  seen.x += inset.x;
  seen.y += inset.y;
  KeepInParent(Owner(), seen);
}

void SpeechBubbleUI::OnCreated() {
  Display::OnChanged.AddWhileRunning(this, &SpeechBubbleUI::Close);
}

// The touch that opened the bubble has ended before the first frame, so every touch here is a new one.
void SpeechBubbleUI::OnFrame() {
  const bool isTouched = Input::Up() || !Input::Fingers().empty();
  if (!isTouched) m_leftByTouch = nullptr;
  if (!isTouched || m_closing) return;
  m_leftByTouch = m_parentRect;
  Close();
}

void SpeechBubbleUI::Close() {
  if (m_closing) return;
  if (InputManager::HasInstance()) InputManager::Instance()->UIClosed(this);
  m_closing = true;
  UIUtils::SetBool(m_animator, "Show", false);
  m_parentRect = nullptr;
}
void SpeechBubbleUI::Animator_OnCloseComplete() {
  Owner().SetActive(false);
}

// Also called without Close() when a parent object is hidden.
void SpeechBubbleUI::OnDisabled() {
  if (!m_closing && InputManager::HasInstance()) InputManager::Instance()->UIClosed(this);
  m_parentRect = nullptr;
  m_leftByTouch = nullptr;
}

}  // namespace qorv
