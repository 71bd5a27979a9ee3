/*
 * Keeps scores as lines of text between runs: Save appends them, and Load takes them all out
 * again.
 */
#include "services/scores/LeaderboardBackupFile.h"

#include "foundation/files/Files.h"
#include "services/friends/PlayerHandle.h"
#include "services/scores/ScoreData.h"
#include "storage/BackupLines.h"

namespace qorv {

std::string LeaderboardBackupFile::BackupFilePath() {
  return BackupLines::Path(BACKUP_FILENAME);
}

bool LeaderboardBackupFile::Save(const std::vector<Ref<ScoreData>>& a_scores) {
  std::string text;
  // The line break after every score lets the next Save start on a line of its own.
  for (const Ref<ScoreData>& score : a_scores) text += score->ToString() + "\n";
  return BackupLines::Add(BACKUP_FILENAME, text);
}

std::vector<Ref<ScoreData>> LeaderboardBackupFile::Load() {
  std::vector<Ref<ScoreData>> scores;
  // If there is nothing to take, the loop runs over an empty list.
  for (const std::string& line : BackupLines::Take(BACKUP_FILENAME).value_or(std::vector<std::string>())) {
    // Lines that do not yield a score are skipped.
    if (Ref<ScoreData> score = ScoreData::FromString(line)) scores.push_back(std::move(score));
  }
  return scores;
}

void LeaderboardBackupFile::Delete() {
  Files::Delete(BackupFilePath());
}

}  // namespace qorv
