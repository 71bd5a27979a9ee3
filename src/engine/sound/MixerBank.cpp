#include "engine/sound/MixerBank.h"

#include <algorithm>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(MixerBank) {
  type.Namespace("Engine");
  QORV_FIELDS(groups, buses, ducked, playlists, removesGroups);
}
QORV_DESCRIBE_STRUCT(MixerBank::Bus) {
  type.Namespace("Engine");
  QORV_FIELDS(name, volume);
}
QORV_DESCRIBE_STRUCT(MixerBank::Ducked) {
  type.Namespace("Engine");
  QORV_FIELDS(group, riseStart, share);
}

void MixerBank::CreateBuses() {
  for (Bus& bus : buses) {
    bus.existedBefore = SoundMixer::HasBus(bus.name);
    SoundMixer::AddBus(bus.name, bus.volume);
  }
}

Ref<MixerGroup> MixerBank::CreateGroup(std::string_view a_name) {
  const auto data = std::ranges::find(groups, a_name, &MixerGroupData::name);
  return data != groups.end() ? SoundMixer::AddGroup(*data) : nullptr;
}

void MixerBank::OnEnabled() {
  CreateBuses();
  for (const MixerGroupData& group : groups) m_created.push_back(SoundMixer::AddGroup(group));
  for (const Ducked& duck : ducked) SoundMixer::Duck(duck.group, duck.riseStart, duck.share);
  for (const Ref<Playlist>& list : playlists) {
    if (list) Playlist::Add(list->name, list->songs);
  }
}

void MixerBank::OnDisabled() {
  if (removesGroups) {
    for (const Ref<MixerGroup>& group : m_created) SoundMixer::RemoveGroup(group);
  }
  m_created.clear();
}

}  // namespace qorv
