// Plays several lists of songs in turn, each once before the first comes again.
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
  void OnDestroyed() override;

 private:
  void Reshuffle(const std::string& a_current);
  void OnSongEnded(const std::string& a_song);

  // Set in the content.
  std::vector<std::string> m_playlists;

  std::vector<std::string> m_shuffled;  // still to play; the next one is the last
  Ref<PlaylistController> m_controller;
};

}  // namespace qorv
