/*
 * Works through a shuffled copy of the configured playlists from its back, and moves on when the
 * last song of one of them ends. The order is drawn when the component is created and again as
 * soon as the copy runs out, so the copy is only empty if no playlists are configured.
 */
#include "client/sound/PlaylistShuffler.h"

#include "engine/sound/Playlists.h"
#include "foundation/collections/List_Extension.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(PlaylistShuffler) {
  QORV_FIELDS(m_playlists);
}

void PlaylistShuffler::OnCreated() {
  Reshuffle("");
}
void PlaylistShuffler::OnStarted() {
  m_controller = PlaylistController::Single();
  if (m_controller) m_controller->OnSongEnded.Add(this, &PlaylistShuffler::OnSongEnded);
}

// If C, B, A is drawn just after A was played, the swap makes it A, B, C, so C comes next.
void PlaylistShuffler::Reshuffle(const std::string& a_current) {
  if (m_playlists.empty()) return;
  m_shuffled = m_playlists;
  List_Extension::Shuffle(m_shuffled);
  // Do not play the current playlist twice in a row.
  if (m_shuffled.size() > 1 && m_shuffled.back() == a_current) std::swap(m_shuffled.front(), m_shuffled.back());
}

void PlaylistShuffler::OnSongEnded(const std::string& a_song) {
  const PlaylistController* controller = PlaylistController::Single();
  if (!controller || !controller->Current()) return;
  const Playlist& current = *controller->Current();
  const bool isOurs = std::find(m_playlists.begin(), m_playlists.end(), current.name) != m_playlists.end();
  if (isOurs && !current.songs.empty() && current.songs.back().name == a_song) ShuffleToNextPlaylist();
}

void PlaylistShuffler::ShuffleToNextPlaylist() {
  if (m_shuffled.empty()) return;
  // Copied because pop_back destroys the entry while Reshuffle still needs the name.
  const std::string next = m_shuffled.back();
  PlaylistController* controller = PlaylistController::Single();
  if (Ref<Playlist> list = Playlist::Find(next); controller && list) controller->ChangeList(list, true);
  // The entry is used up even if its playlist was not found, so that an unknown name cannot block
  // the others.
  m_shuffled.pop_back();
  if (m_shuffled.empty()) Reshuffle(next);
}

}  // namespace qorv
