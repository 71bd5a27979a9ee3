// The sounds of a part of the content: groups, their buses, the ducking of music, and playlists. A bank in the scene
// registers all of this when it is shown. From a bank that remains a template, single groups are created with
// CreateGroup.
#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/Playlists.h"
#include "engine/sound/SoundMixer.h"

namespace qorv {

class MixerBank final : public Component {
  QORV_TYPE(MixerBank, Component)
 public:
  struct Bus {
    QORV_STRUCT(Bus)
    std::string name;
    float volume = 1;
    bool existedBefore = false;  // set by CreateBuses: the bus was registered already
    bool operator==(const Bus&) const = default;
  };
  struct Ducked {
    QORV_STRUCT(Ducked)
    std::string group;
    float riseStart = 0.5f;  // share of the sound's length, from 0 to 1, after which the music gets louder again
    float share = 0.5f;      // volume of the music meanwhile, relative to its normal volume
    bool operator==(const Ducked&) const = default;
  };

  std::vector<MixerGroupData> groups;
  std::vector<Bus> buses;
  std::vector<Ducked> ducked;
  std::vector<Ref<Playlist>> playlists;
  bool removesGroups = true;  // when the bank is disabled or hidden

  void CreateBuses();
  // Returns null if the bank has no such group.
  Ref<MixerGroup> CreateGroup(std::string_view a_name);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  std::vector<Ref<MixerGroup>> m_created;
};

}  // namespace qorv
