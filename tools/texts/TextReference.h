// Finds the content files that use a text: lists the referring files for each "Section/Key".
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
  std::vector<std::string> References;  // in the order found; may contain duplicates

  // Reads files that end in ".xml" as XML and all others as YAML. Stops at the first YAML file that cannot be read.
  static void SearchFilesForReferences(const std::string& a_projectPath, const std::vector<std::string>& a_files,
                                       Map& a_references, const std::function<void()>& a_step = nullptr,
                                       const std::function<void()>& a_complete = nullptr);
  static void AddReference(const std::string& a_section, const std::string& a_key, const std::string& a_assetName,
                           Map& a_references);
  static void ScanXMLFile(const std::string& a_path, const std::string& a_assetName, Map& a_references);
  static void ScanYAMLFile(const std::string& a_path, const std::string& a_assetName, Map& a_references);
};

}  // namespace qorv
