// Shows a speech bubble while its StatefulActionList runs. The step succeeds immediately or, with m_waitForClose, when
// the player has closed the bubble.
#pragma once

#include "tutorial/popups/PopupAction.h"

namespace qorv {

class LocalizationText;
class MadlibBlock;

class DialogPopupAction : public PopupAction {
  QORV_TYPE(DialogPopupAction, PopupAction)
 public:
  DialogPopupAction();
  ~DialogPopupAction() override;

  const Ref<LocalizationText>& Text() const { return m_text; }
  const Ref<LocalizationText>& SpeakerName() const { return m_speakerName; }

  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override;

  void OnPopupClosed();

 protected:
  Ref<MadlibBlock> m_textFormatting;  // may be null

 private:
  Ref<LocalizationText> m_text;
  Ref<LocalizationText> m_speakerName;
  bool m_flip = false;  // shows the speaker on the other side
  bool m_aboveUnit = false;
  int32_t m_iconImage = 0;  // the asset id of the speaker's portrait
  bool m_waitForClose = false;

  ActionResult m_result = InProgress;
};

// Replaces "$FACTION$" in its text by the faction of an artifact that has just been revealed.
class DialogPopupExtractFactionAction : public DialogPopupAction {
  QORV_TYPE(DialogPopupExtractFactionAction, DialogPopupAction)
 public:
  bool CanStart() override;
  void Start() override;
};

}  // namespace qorv
