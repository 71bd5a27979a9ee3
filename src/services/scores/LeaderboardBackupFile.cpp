#include "services/scores/LeaderboardBackupFile.h"

#include "foundation/files/Files.h"
#include "foundation/logging/Log.h"
#include "platform/device/OS.h"
#include "services/friends/PlayerHandle.h"
#include "services/scores/LeaderboardManager.h"
#include "services/scores/ScoreData.h"

namespace qorv {

std::string LeaderboardBackupFile::BackupFilePath() {
  return Files::Join(OS::GetStableFilesDirectory(), BACKUP_FILENAME);
}

bool LeaderboardBackupFile::Save(const std::vector<Ref<ScoreData>>& a_scores) {
  std::string text;
  for (const Ref<ScoreData>& score : a_scores) text += score->ToString() + "\n";
  try {
    const std::string path = BackupFilePath();
    const int64_t size = Files::Exists(path) ? Files::Size(path) : 0;
    if (size + static_cast<int64_t>(text.size()) >= MAX_FILE_SIZE) return false;
    Files::Append(path, text);
    return true;
  } catch (const std::exception& error) {
    log::Final(LeaderboardManager::SubSys.Error() + "Scores could not be kept: " + error.what());
    return false;
  }
}

std::vector<Ref<ScoreData>> LeaderboardBackupFile::Load() {
  std::vector<Ref<ScoreData>> scores;
  try {
    if (!Files::Exists(BackupFilePath())) return scores;
    for (const std::string& line : Files::ReadLines(BackupFilePath())) {
      if (Ref<ScoreData> score = ScoreData::FromString(line)) scores.push_back(std::move(score));
    }
    Delete();
  } catch (const std::exception& error) {
    log::Final(LeaderboardManager::SubSys.Error() + "Kept scores could not be read: " + error.what());
    return {};
  }
  return scores;
}

void LeaderboardBackupFile::Delete() {
  Files::Delete(BackupFilePath());
}

}  // namespace qorv
