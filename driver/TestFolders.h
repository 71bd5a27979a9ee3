// Gives a process its own temporary folders and deletes them at the end. TestMain creates it for each test, so tests
// only use Folders.
#pragma once

#include <stdlib.h>
#include <unistd.h>

#include <string>

#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"

namespace qorv {

class TestFolders {
 public:
  TestFolders() {
    std::string name = "/tmp/qorv-test-XXXXXX";
    if (!mkdtemp(name.data())) abort();
    m_root = name;
    Folders::Set({.files = m_root + "/files",
                  .cache = m_root + "/cache",
                  .data = "content/data",
                  .external = "",
                  .application = m_root});
  }
  ~TestFolders() {
    // Fails while worker threads still write files.
    for (int attempt = 0; attempt < 1000; ++attempt) {
      try {
        Files::DeleteFolder(m_root);
        return;
      } catch (const FileError&) {
        ::usleep(1000);
      }
    }
  }
  TestFolders(const TestFolders&) = delete;
  TestFolders& operator=(const TestFolders&) = delete;

 private:
  std::string m_root;
};

}  // namespace qorv
