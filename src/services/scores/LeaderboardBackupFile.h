// A file with scores to submit, one per line. LeaderboardManager submits them when it is created. The client does not
// call Save yet.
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
  // Appends to the file. Returns false if the file would become too large or cannot be written.
  static bool Save(const std::vector<Ref<ScoreData>>& a_scores);
  // Returns the stored scores and deletes the file.
  static std::vector<Ref<ScoreData>> Load();
  static void Delete();
};

}  // namespace qorv
