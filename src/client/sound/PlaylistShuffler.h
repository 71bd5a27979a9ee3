// Plays several playlists in random order. Each is played once before any is repeated.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class PlaylistController;

class PlaylistShuffler final : public Component {
  QORV_TYPE(PlaylistShuffler, Component)
 public:
  void ShuffleToNextPlaylist();

  void OnCreated() override;
  void OnStarted() override;

 private:
  void Reshuffle(const std::string& a_current);
  void OnSongEnded(const std::string& a_song);

  // Set by the .tree file.
  std::vector<std::string> m_playlists;

  std::vector<std::string> m_shuffled;  // remaining playlists; the last entry is played next
  Ref<PlaylistController> m_controller;
};

}  // namespace qorv
