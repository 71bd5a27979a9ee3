#include "simulation/combat/InputRecorder.h"

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/combat/InputRecord.h"
#include "simulation/state/GameInstance.h"

namespace qorv {

QORV_DESCRIBE(InputRecorder) {
  type.Namespace("QorvSim.Common");
}

LogSubSystem& InputRecorder::SubSys = LogSubSystem::Create("InputRecorder", LogLevel::All, LogLevel::Status);

InputRecorder::InputRecorder() = default;
InputRecorder::~InputRecorder() = default;

int32_t InputRecorder::FrameNumber() const {
  return Game->Logic->FrameNumber();
}

void InputRecorder::Record(Ref<InputRecord> a_record) {
  if (!IsRecording()) return;
  a_record->Game = Game;
  m_pendingRecords.push_back(std::move(a_record));
}

void InputRecorder::Playback() {
  while (!m_pendingRecords.empty()) {
    const Ref<InputRecord> record = std::move(m_pendingRecords.front());
    m_pendingRecords.pop_front();
    if (record->ExecuteWhenRecorded()) record->Playback();
  }
}

}  // namespace qorv
