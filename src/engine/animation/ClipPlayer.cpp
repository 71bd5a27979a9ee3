/*
 * Plays a clip by calling the events that fall into each frame's step and then applying the pose
 * for the new time. Play sets the clip, the pose and the time together, and Run compares them
 * after each event, because an event may start another clip, stop this one or disable the player.
 * Hiding the object stops the clip, while disabling only the component keeps its position.
 */
#include "engine/animation/ClipPlayer.h"

#include <algorithm>

#include "engine/animation/ClipPose.h"
#include "engine/frame/FrameLoop.h"
#include "engine/view/ShownList.h"
#include "foundation/logging/Guarded.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ClipPlayer) {
  type.Namespace("Engine");
  QORV_FIELDS(clips);
}

constexpr int c_afterAnimators = 1;
[[maybe_unused]] static const bool s_playsWithFrames =
    FrameLoop::Register(FrameLoop::Phase::Animators, &ClipPlayer::RunAll, c_afterAnimators);

void ClipPlayer::OnEnabled() {
  ShownList<ClipPlayer>::The().Add(this, m_place);
}
void ClipPlayer::OnDisabled() {
  ShownList<ClipPlayer>::The().Remove(m_place);
  if (!Owner().Shown()) Stop();
}

bool ClipPlayer::Play(std::string_view a_name) {
  const auto found = std::ranges::find_if(clips, [&](const Ref<Clip>& a) { return a && a->Name() == a_name; });
  if (found == clips.end() || !Owner().Shown()) return false;
  m_playing = *found;
  m_pose = New<ClipPose>(*m_playing, Owner());
  m_time = -1;  // negative: the events at time 0 were not called yet
  return true;
}

void ClipPlayer::RunAll() {
  // The count is taken once, so entries added beyond it during the loop wait for the next frame.
  // Entries can be null.
  const std::vector<ClipPlayer*>& running = ShownList<ClipPlayer>::The().Items();
  for (size_t i = 0, count = running.size(); i < count; ++i) {
    ClipPlayer* player = running[i];
    if (player && player->m_playing) Guarded(player, "playing a clip", [&] { player->Run(Clock::Step()); });
  }
}

void ClipPlayer::Run(float a_seconds) {
  const Ref<Clip> clip = m_playing;
  const float from = m_time;
  // Events after the old time and up to the new one are due: going from 0.1 to 0.15 calls one at
  // 0.15 but not one at 0.1.
  const float until = m_time = std::max(m_time, 0.0f) + a_seconds;
  for (const ClipEvent& event : clip->events) {
    if (event.time <= from || event.time > until) continue;
    CallComponents(Owner(), event.call, event.with);
    if (m_playing != clip || m_time != until) return;  // the event has started another clip or stopped this one
    if (!Running()) {                                  // the event has disabled the player: resume from here later
      m_time = event.time;
      return;
    }
  }
  // Holds the pose, as applying it may run code that calls Play and replaces the member.
  const Ref<ClipPose> pose = m_pose;
  pose->Apply(std::min(until, clip->length));
  if (until >= clip->length && m_playing == clip && m_time == until) Stop();
}

}  // namespace qorv
