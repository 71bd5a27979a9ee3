// A speech bubble of a cinematic: a face or none, a name, what is said, and after a moment the arrow that invites the
// player to go on. The stage (QorvCinematicsStage) makes one at a time.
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

// One shape of the bubble. Its tail can be mirrored by turning all of the window; the texts are then turned back.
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

  // As high as the text needs; a high bubble at the upper edge moves down. The one above the face grows from there.
  void Resize(DialogPosition a_position, float a_dialogBufferSpace, float a_yOffset);

 private:
  // Set in the tree.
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

  static CinematicDialogWindow* Current();  // may be none

  // Once, when it stands at its place.
  void Init(QorvCinematicsStage& a_stage, const CinematicDialogEntry& a_dialog);

  // Called by the tree. Not heard before the player had time to see what is said.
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

  // Set in the tree.
  std::vector<Ref<SpeechPanelLayout>> m_speedPanelLayouts;
  Ref<Picture> m_portraitControl;
  Ref<SceneObject> m_namePanel;
  Ref<Label> m_nameText;
  Ref<Button> m_continueButton;
  Ref<SceneObject> m_characterPanel;
  Ref<SceneObject> m_fadeBG;
  Ref<SceneObject> m_noPortraitTextParent;
  float m_arrowTimeDelay = 1;  // seconds, as the other times
  int32_t m_dialogBufferSpace = 30;
  float m_dialogAudioFadeTime = 0.5f;
  float m_inputWaitTimeForNewWindow = 1;

  Ref<QorvCinematicsStage> m_stage;
  Ref<SpeechPanelLayout> m_speechPanelLayout;
  std::vector<Ref<SpecificSoundGroup>> m_sounds;
  bool m_canAdvanceWindow = false;
};

}  // namespace qorv
