// A speech bubble of a cinematic: optional portrait, name of the speaker, text, and an arrow that appears after a
// moment to show that the player can continue. Created by QorvCinematicsStage, one at a time.
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class Button;
class CinematicDialogEntry;
class Label;
class Picture;
class QorvCinematicsStage;
class Routine;
class ScreenRect;
class SpecificSoundGroup;
enum class DialogPosition : int32_t;
enum class DialogTextOrientation : int32_t;

// One layout of the bubble. To mirror its tail, the whole window is rotated; the texts are then rotated back.
class SpeechPanelLayout final : public Object {
  QORV_TYPE(SpeechPanelLayout, Object)
 public:
  SpeechPanelLayout();
  ~SpeechPanelLayout() override;

  DialogTextOrientation Orientation() const { return m_orientation; }
  bool FlipArrow() const { return m_overrideRotation.y > 0; }
  const Vector3& OverrideRotation() const { return m_overrideRotation; }
  bool Enabled() const;
  void SetEnabled(bool a_enabled);
  void SetText(const std::string& a_text);
  void ShowArrows(bool a_show);
  void ApplyOverrideRotation(SceneObject& a_window, Label* a_nameText);
  ScreenRect* SpeechPosition() const;

  // Adapts the height to the text. Tall bubbles at the upper edge of the screen are moved down. The layout above the
  // portrait grows upwards from a_yOffset.
  void Resize(DialogPosition a_position, float a_dialogBufferSpace, float a_yOffset);

 private:
  // Set by the .tree file.
  DialogTextOrientation m_orientation{};
  Ref<Picture> m_speechPanel;
  Ref<Label> m_textControl;
  Ref<SceneObject> m_leftArrow;
  Ref<SceneObject> m_rightArrow;
  Vector3 m_overrideRotation;  // degrees
};

class CinematicDialogWindow final : public Component {
  QORV_TYPE(CinematicDialogWindow, Component)
 public:
  static constexpr float MAX_TOP_DIALOG_TEXT_HEIGHT = 180;
  static constexpr float BASE_TOP_DIALOG_TEXT_OFFSET = 20;

  CinematicDialogWindow();
  ~CinematicDialogWindow() override;

  static CinematicDialogWindow* Current();  // null if there is none

  // Must be called once, after the window has been positioned.
  void Init(QorvCinematicsStage& a_stage, const CinematicDialogEntry& a_dialog);

  // Called by the .tree file. OnContinueButton does nothing until the player has had time to see the text.
  void OnContinueButton();
  void PlayEmoteSound();

  void OnDestroyed() override;

 private:
  void PlaceWithoutPortrait(DialogPosition a_position, DialogTextOrientation a_orientation);
  void PutNameOnBubble();
  Routine WaitForInputCR();
  Routine ShowArrowsCR();
  Routine ResizeCR(DialogPosition a_position);

  static Ref<CinematicDialogWindow> s_current;

  // Set by the .tree file.
  std::vector<Ref<SpeechPanelLayout>> m_speedPanelLayouts;
  Ref<Picture> m_portraitControl;
  Ref<SceneObject> m_namePanel;
  Ref<Label> m_nameText;
  Ref<Button> m_continueButton;
  Ref<SceneObject> m_characterPanel;
  Ref<SceneObject> m_fadeBG;
  Ref<SceneObject> m_noPortraitTextParent;
  float m_arrowTimeDelay = 1;  // seconds, like the other times
  int32_t m_dialogBufferSpace = 30;
  float m_dialogAudioFadeTime = 0.5f;
  float m_inputWaitTimeForNewWindow = 1;

  Ref<QorvCinematicsStage> m_stage;
  Ref<SpeechPanelLayout> m_speechPanelLayout;
  std::vector<Ref<SpecificSoundGroup>> m_sounds;
  bool m_canAdvanceWindow = false;
};

}  // namespace qorv
