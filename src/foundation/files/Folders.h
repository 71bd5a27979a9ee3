// The folders that the program may read and write. The program sets them once at start-up; every test process gets
// temporary ones (driver/TestFolders.h). All paths are absolute and have no "/" at their end.
#pragma once

#include <string>

namespace qorv {

struct FolderPaths {
  std::string files;        // kept until the player uninstalls the game: records, databases, preferences
  std::string cache;        // the device may empty it at any time
  std::string data;         // shipped with the program, read-only
  std::string external;     // shared storage of the device; may be empty
  std::string application;  // the folder of the executable
};

class Folders {
 public:
  // The user's data and cache folders, and "content/data" below the working directory. They are the default if Set is
  // not called.
  static FolderPaths OfUser();
  // Creates the folders for files and cache if they are missing.
  static void Set(FolderPaths a_paths);

  static const std::string& Files();
  static const std::string& Cache();
  static const std::string& Data();
  static const std::string& External();
  static const std::string& Application();
};

}  // namespace qorv
