/*
 * Queues a speech bubble on the stage in the first update and then waits for its entry. The entry
 * is kept in the execution context, which also shows later updates that the bubble has been
 * queued.
 */
#include "cinematics/actions/QorvCinematicShowDialogAction.h"

#include "cinematics/stage/QorvCinematicsStage.h"
#include "cinematics/timelines/ActionTimelineExecutionContext.h"
#include "client/sound/SoundGroup.h"
#include "foundation/types/Describe.h"
#include "simulation/units/UnitManager.h"

namespace qorv {

QORV_DESCRIBE(QorvCinematicShowDialogAction) {
  QORV_FIELDS(m_unitID, m_dialogText, m_dialogPosition, m_offset, m_duration, m_fallbackIconID, m_textOrientation,
              m_speakerNameText, m_emoteSoundInfo, m_soundFX);
}

namespace {

struct QorvCinematicDialogData final : ActionTimelineData {
  explicit QorvCinematicDialogData(Ref<CinematicDialogEntry> a_dialog) : m_dialog(std::move(a_dialog)) {}
  Ref<CinematicDialogEntry> m_dialog;
};

// A missing text or an empty key gives an empty string, and no lookup is made.
std::string TextOf(const Ref<LocalizationText>& a_text) {
  return a_text && !a_text->Key().value_or("").empty() ? a_text->Text() : std::string();
}

}  // namespace

QorvCinematicShowDialogAction::QorvCinematicShowDialogAction() = default;
QorvCinematicShowDialogAction::~QorvCinematicShowDialogAction() = default;

int32_t QorvCinematicShowDialogAction::FindPortrait() const {
  const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(m_unitID);
  // The fallback is used both for an unknown unit and for a unit whose icon is 0.
  return unit && unit->GetIconTID() != 0 ? unit->GetIconTID() : m_fallbackIconID;
}

KeyFrameAction::ActionStatus QorvCinematicShowDialogAction::Run(ActionTimelineExecutionContext& a_context) {
  if (!m_stage) return COMPLETE;
  // Without this test, each update would queue another bubble.
  if (const auto* data = a_context.GetDataByType<QorvCinematicDialogData>(this)) {
    return data->m_dialog->Completed() ? COMPLETE : INCOMPLETE;
  }
  Ref<CinematicDialogEntry> dialog = New<CinematicDialogEntry>();
  dialog->m_portraitTID = FindPortrait();
  dialog->m_dialogText = TextOf(m_dialogText);
  dialog->m_speakerName = TextOf(m_speakerNameText);
  dialog->m_duration = m_duration;
  dialog->m_position = m_dialogPosition;
  dialog->m_offset = m_offset;
  dialog->m_textOrientation = m_textOrientation;
  // The emote goes in front of the other sounds.
  if (m_emoteSoundInfo) dialog->m_sounds.push_back(m_emoteSoundInfo);
  dialog->m_sounds.insert(dialog->m_sounds.end(), m_soundFX.begin(), m_soundFX.end());
  // From here on the entry returned by the stage counts. If there is none, nothing is left to wait
  // for.
  dialog = m_stage->EnqueueDialog(dialog);
  if (!dialog) return COMPLETE;
  a_context.AddData(New<QorvCinematicDialogData>(dialog), this);
  // Returned for bubbles with a duration too, although Blocking is false for them.
  return INCOMPLETE;
}

}  // namespace qorv
