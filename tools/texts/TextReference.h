// Finds the content files that use a text: for each "Section/Key" the files that refer to it.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace qorv {

class TextReference {
 public:
  static constexpr const char* CLASS_TAG = "class LocalizationText";
  using Map = std::map<std::string, TextReference>;

  std::string Section;
  std::string Key;
  std::vector<std::string> References;  // in the order found; a file may stand there twice

  // Files that end in ".xml" are read as XML, all others as YAML; one of those that cannot be read ends the search.
  static void SearchFilesForReferences(const std::string& a_projectPath, const std::vector<std::string>& a_files,
                                       Map& a_references, const std::function<void()>& a_step = nullptr,
                                       const std::function<void()>& a_complete = nullptr);
  static void AddReference(const std::string& a_section, const std::string& a_key, const std::string& a_assetName,
                           Map& a_references);
  static void ScanXMLFile(const std::string& a_path, const std::string& a_assetName, Map& a_references);
  static void ScanYAMLFile(const std::string& a_path, const std::string& a_assetName, Map& a_references);
};

}  // namespace qorv
