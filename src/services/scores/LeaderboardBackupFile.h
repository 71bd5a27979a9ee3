// Scores that still have to be submitted, a line each, until the next start of the client.
#pragma once

#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "storage/BackupLines.h"

namespace qorv {

class ScoreData;

struct LeaderboardBackupFile {
  static constexpr const char* BACKUP_FILENAME = "BackupLeaderboard";
  static constexpr int64_t MAX_FILE_SIZE = BackupLines::MAX_FILE_SIZE;

  static std::string BackupFilePath();
  // Adds to what is there. False when they have no room or cannot be written.
  static bool Save(const std::vector<Ref<ScoreData>>& a_scores);
  // Takes them out; the file is gone then.
  static std::vector<Ref<ScoreData>> Load();
  static void Delete();
};

}  // namespace qorv
