// A speech bubble. It stays while its list runs; the list goes on at once, or when the player has closed it.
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
  Ref<MadlibBlock> m_textFormatting;  // may be none

 private:
  Ref<LocalizationText> m_text;
  Ref<LocalizationText> m_speakerName;
  bool m_flip = false;  // who speaks stands on the other side
  bool m_aboveUnit = false;
  int32_t m_iconImage = 0;  // the face of who speaks
  bool m_waitForClose = false;

  ActionResult m_result = InProgress;
};

// Tells of the faction of an artifact that has just been turned over: "$FACTION$" in its text.
class DialogPopupExtractFactionAction : public DialogPopupAction {
  QORV_TYPE(DialogPopupExtractFactionAction, DialogPopupAction)
 public:
  bool CanStart() override;
  void Start() override;
};

}  // namespace qorv
