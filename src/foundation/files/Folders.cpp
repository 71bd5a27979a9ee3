#include "foundation/files/Folders.h"

#include <cstdlib>
#include <filesystem>
#include <optional>

#include "foundation/files/Files.h"

namespace qorv {
namespace {

std::string UserFolder(const char* a_variable, const char* a_belowHome) {
  const char* folder = std::getenv(a_variable);
  if (folder && *folder == '/') return std::string(folder) + "/qorv";
  const char* home = std::getenv("HOME");
  return std::string(home && *home ? home : "/tmp") + a_belowHome + "/qorv";
}

std::string Clean(const std::string& a_path) {
  if (a_path.empty()) return a_path;
  std::string path = std::filesystem::absolute(a_path).lexically_normal();
  while (path.size() > 1 && path.back() == '/') path.pop_back();
  return path;
}

std::optional<FolderPaths>& Current() {
  static std::optional<FolderPaths> paths;
  return paths;
}

const FolderPaths& Paths() {
  static const bool set = [] {
    if (!Current()) Folders::Set(Folders::OfUser());
    return true;
  }();
  (void)set;
  return *Current();
}

}  // namespace

FolderPaths Folders::OfUser() {
  FolderPaths paths;
  paths.files = UserFolder("XDG_DATA_HOME", "/.local/share");
  paths.cache = UserFolder("XDG_CACHE_HOME", "/.cache");
  paths.data = "content/data";
  std::error_code ignored;
  paths.application = std::filesystem::read_symlink("/proc/self/exe", ignored).parent_path();
  return paths;
}

void Folders::Set(FolderPaths a_paths) {
  for (std::string* path : {&a_paths.files, &a_paths.cache, &a_paths.data, &a_paths.external, &a_paths.application}) {
    *path = Clean(*path);
  }
  Files::MakeFolders(a_paths.files);
  // The folder holds account ids, so only its owner may access it. It may have been created with wider permissions.
  using std::filesystem::perms;
  std::error_code notOurs;
  std::filesystem::permissions(a_paths.files, perms::group_all | perms::others_all,
                               std::filesystem::perm_options::remove, notOurs);
  Files::MakeFolders(a_paths.cache);
  Current() = std::move(a_paths);
}

const std::string& Folders::Files() {
  return Paths().files;
}
const std::string& Folders::Cache() {
  return Paths().cache;
}
const std::string& Folders::Data() {
  return Paths().data;
}
const std::string& Folders::External() {
  return Paths().external;
}
const std::string& Folders::Application() {
  return Paths().application;
}

}  // namespace qorv
