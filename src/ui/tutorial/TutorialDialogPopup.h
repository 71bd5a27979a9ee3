// A speech bubble with the face and the name of who speaks: steps of tutorials show it, and quests.
//
//   bubble->Flip();  // he stands on the other side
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

  // With a_closeOnScreenTap the next tap closes it, once so many seconds are over; one that began before does not.
  void InitDialog(Ref<LocalizationText> a_text, Ref<LocalizationText> a_speakerName, int32_t a_iconTID,
                  bool a_closeOnScreenTap, Ref<MadlibBlock> a_madLibs, float a_delay);
  void InitDialog(const Ref<LocalizationText>& a_text, const Ref<LocalizationText>& a_name,
                  const Ref<MadlibBlock>& a_madLibs);  // the texts alone
  // Before it gets its texts.
  void Flip();
  void MovePanelAbovePortrait();

  // The arrow that invites the player to go on.
  void ShowArrows(bool a_show);

  Event<> del_closeHit;  // its cross was pressed; whoever listens takes it away
  void CloseButtonHit() { del_closeHit.Raise(); }
  void CloseEvent(InputType a_type);  // TouchUp closes it, without telling anybody
  void ClosePanel();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Await();
  Routine ResizeCR();
  Routine ShowArrowsCR();
  Routine WaitForReleaseCR(float a_delay);

  static std::string sm_previousSpeakerName;  // who goes on speaking comes with less ado

  // Set in the tree.
  Ref<Animator> m_animator;
  Ref<Label> m_dialogText;
  Ref<Picture> m_speechPanel;     // beside the portrait
  Ref<Picture> m_topSpeechPanel;  // above it; it lies on its side, so that its width is what is seen as its height
  Ref<Label> m_topDialogText;
  Ref<SceneObject> m_speakerPanel;
  Ref<Label> m_speakerName;
  Ref<Picture> m_unitImage;
  Ref<SceneObject> m_characterPanel;
  Ref<SceneObject> m_leftArrow;
  Ref<SceneObject> m_rightArrow;
  int32_t m_dialogBuffferSpace = 30;
  float m_arrowTimeDelay = 0.6f;

  std::optional<float> m_secondsUntilTap;  // from which on a tap closes it; none: none does
  bool m_isInvited = false;                // to go on, once he has had time to read
  bool m_flipped = false;
  bool m_bMoveAbove = false;
};

}  // namespace qorv
