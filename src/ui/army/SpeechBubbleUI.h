// A speech bubble that explains an element of a screen and points to it. Only one is open at a time. It closes when
// the display rotates, and on the next touch; if that touch is a tap on the same element, no new bubble opens.
//
//   SpeechBubbleUI::EmitSpeechBubblePopup(icon->Owner().Rect(), true, false, title, description, nullptr, nullptr);
#pragma once

#include <array>
#include <string>

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"
#include "engine/screen/LayoutGroup.h"

namespace qorv {

class Animator;
class LocalizationText;
class LocalizedText;
class MadlibBlock;
class Picture;
class Sprite;

class SpeechBubbleUI final : public Component, public IQorvUIFocus {
  QORV_TYPE(SpeechBubbleUI, Component)
 public:
  SpeechBubbleUI();
  ~SpeechBubbleUI() override;

  // The bubble opens above a_parent if a_topJustified is true, otherwise below it. It extends from the centre of
  // a_parent to the right if a_rightJustified is true, otherwise to the left.
  static void EmitSpeechBubblePopup(ScreenRect* a_parent, bool a_topJustified, bool a_rightJustified,
                                    const Ref<LocalizationText>& a_titleText, const Ref<LocalizationText>& a_descText,
                                    const Ref<Sprite>& a_icon, const Ref<MadlibBlock>& a_descMadLib);

  void Init(ScreenRect* a_location, bool a_topJustified, bool a_rightJustified,
            const Ref<LocalizationText>& a_titleText, const Ref<LocalizationText>& a_descText,
            const Ref<Sprite>& a_icon, const Ref<MadlibBlock>& a_descMadLib);
  void Close();
  void CloseUI(bool /*a_force*/) override { Close(); }
  const Ref<ScreenRect>& ParentRect() const { return m_parentRect; }  // the element that it points to; may be null

  // Called by name from .tree and .graph files.
  void Animator_OnExpandComplete() {}
  void Animator_OnCloseComplete();

  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override;

 private:
  void Place(const ScreenRect& a_location, bool a_topJustified, bool a_rightJustified);

  static Ref<SpeechBubbleUI> sm_genericSpeechBubbleUI;

  // Set by the .tree file.
  Ref<Picture> m_background;
  Ref<Picture> m_icon;
  Ref<LocalizedText> m_titleText;
  Ref<LocalizedText> m_descriptionText;
  Ref<Animator> m_animator;
  std::string m_parentTag;
  Ref<LayoutGroup> m_layoutGroup;
  Ref<Sprite> m_chatBubbleTopSprite;
  Ref<Sprite> m_chatBubbleBottomSprite;
  float m_xInsetValue = 0;
  float m_yInsetValue = 0;
  int32_t m_iconPadding = 0;
  Insets m_topLeftPadding;
  Insets m_topRightPadding;
  Insets m_bottomLeftPadding;
  Insets m_bottomRightPadding;

  bool m_closing = false;
  Ref<ScreenRect> m_parentRect;
  // The explained element when the closing touch began; tapping it does not reopen the bubble.
  Ref<ScreenRect> m_leftByTouch;
};

}  // namespace qorv
