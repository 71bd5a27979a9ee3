// Where the program may read and write. The program sets the folders once at start-up; every test process gets
// temporary ones of its own (tests/support/TestFolders.h). All paths are absolute and have no "/" at their end.
#pragma once

#include <string>

namespace qorv {

struct FolderPaths {
  std::string files;        // kept until the player removes the program: records, databases, preferences
  std::string cache;        // may be emptied by the device at any time
  std::string data;         // shipped with the program, read-only
  std::string external;     // shared storage of the device; empty when there is none
  std::string application;  // where the program itself lies
};

class Folders {
 public:
  // The user's own folders for data and cache, and the content of the working folder; taken when nobody sets others.
  static FolderPaths OfUser();
  // Makes the first two when they are missing.
  static void Set(FolderPaths a_paths);

  static const std::string& Files();
  static const std::string& Cache();
  static const std::string& Data();
  static const std::string& External();
  static const std::string& Application();
};

}  // namespace qorv
