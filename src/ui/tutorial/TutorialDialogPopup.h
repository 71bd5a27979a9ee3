// A speech bubble with the portrait and name of the speaker. Used by tutorials and quests.
//
//   bubble->Flip();  // places the speaker on the other side
//   bubble->InitDialog(text, speaker, iconTID, true, nullptr, 2);
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class Animator;
class Label;
class LocalizationText;
class MadlibBlock;
class Picture;
enum class InputType : int32_t;

class TutorialPopup : public Component {
  QORV_TYPE(TutorialPopup, Component)
};

class TutorialDialogPopup final : public TutorialPopup {
  QORV_TYPE(TutorialDialogPopup, TutorialPopup)
 public:
  TutorialDialogPopup();
  ~TutorialDialogPopup() override;

  // With a_closeOnScreenTap, the next tap after a_delay seconds closes the bubble. A tap that began earlier does not
  // count.
  void InitDialog(Ref<LocalizationText> a_text, Ref<LocalizationText> a_speakerName, int32_t a_iconTID,
                  bool a_closeOnScreenTap, Ref<MadlibBlock> a_madLibs, float a_delay);
  void InitDialog(const Ref<LocalizationText>& a_text, const Ref<LocalizationText>& a_name,
                  const Ref<MadlibBlock>& a_madLibs);  // sets the texts only
  // Must be called before InitDialog.
  void Flip();
  void MovePanelAbovePortrait();

  // Shows the arrow that tells the player to continue.
  void ShowArrows(bool a_show);

  Event<> del_closeHit;  // raised by the close button; a listener must close the bubble
  void CloseButtonHit() { del_closeHit.Raise(); }
  void CloseEvent(InputType a_type);  // closes the bubble on TouchUp, without raising del_closeHit
  void ClosePanel();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void StartDelays();
  Routine ResizeCR();
  Routine ShowArrowsCR();
  Routine WaitForReleaseCR(float a_delay);

  static std::string sm_previousSpeakerName;  // if the same speaker continues, the animation is shorter

  // Set by the .tree file.
  Ref<Animator> m_animator;
  Ref<Label> m_dialogText;
  Ref<Picture> m_speechPanel;     // beside the portrait
  Ref<Picture> m_topSpeechPanel;  // above the portrait; rotated by 90 degrees, so that its width is the visible height
  Ref<Label> m_topDialogText;
  Ref<SceneObject> m_speakerPanel;
  Ref<Label> m_speakerName;
  Ref<Picture> m_unitImage;
  Ref<SceneObject> m_characterPanel;
  Ref<SceneObject> m_leftArrow;
  Ref<SceneObject> m_rightArrow;
  int32_t m_dialogBuffferSpace = 30;
  float m_arrowTimeDelay = 0.6f;

  std::optional<float> m_secondsUntilTap;  // delay after which a tap closes the bubble; empty: taps do not close it
  bool m_showsArrow = false;               // if true, the arrow is shown after m_arrowTimeDelay
  bool m_flipped = false;
  bool m_bMoveAbove = false;
};

}  // namespace qorv
