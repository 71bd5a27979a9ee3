// The assets that exist in a specific language, with their file names. Loaded from a file such as
// "Strings/LocaleManifest.fr-FR.xml". AssetFactory uses it whenever an asset is loaded.
#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "assets/AssetPath.h"
#include "foundation/Ref.h"
#include "localisation/LocIsoCode.h"

namespace qorv {

class AssetFactory;
class SerializerXML;
class TextResource;

class LMEntry : public Object {
  QORV_TYPE(LMEntry, Object)
 public:
  LMEntry() = default;
  std::string ap;  // path of the original asset
  std::string nm;  // name of the localised file in the same folder
};

// The format in which the manifest is stored.
class LMList : public Object {
  QORV_TYPE(LMList, Object)
 public:
  LMList() = default;
  std::vector<Ref<LMEntry>> items;
};

class LocaleManifest : public Object {
  QORV_TYPE(LocaleManifest, Object)
 public:
  static constexpr const char* MANIFEST_FILE = "LocaleManifest.{0}.xml";
  static constexpr const char* MANIFEST_FILE_NAME = "LocaleManifest";
  static constexpr const char* MANIFEST_FILE_LOCALE_SEP = ".";
  static constexpr const char* MANIFEST_FILE_EXT = ".xml";
  static constexpr const char* STRING_DIRECTORY = "Strings";
  static constexpr char CULTURE_SEPARATOR = '-';
  static constexpr const char* DEFAULT_LOCALE = "en-US";
  static constexpr const char* PREFERRED_LOCALE_KEY = "PreferredLocale";

  LocaleManifest(AssetFactory& a_factory, LocIsoCode a_locale);

  // If the file is missing or damaged, the manifest is empty afterwards.
  void Load();
  void Load(SerializerXML& a_loader, const TextResource& a_text);
  void Add(const AssetPath& a_path, const std::string& a_localizedName);
  void Clear() { m_assetByAp.clear(); }

  int32_t Count() const { return static_cast<int32_t>(m_assetByAp.size()); }
  bool IsEmpty() const { return m_assetByAp.empty(); }
  // Returns the name of the localised file, or an empty text.
  const std::string& operator[](const AssetPath& a_path) const;
  AssetPath GetLocalizedAssetPath(const AssetPath& a_path) const;

  // Return the conventional names of localised files: "UI/Title.fr-FR.png" and "UI/Title.fr.png". Not used for loading,
  // which depends only on the manifest.
  AssetPath ToLocale(const AssetPath& a_path) const { return WithCode(a_path, IsoCode.CultureCode()); }
  AssetPath ToLanguage(const AssetPath& a_path) const { return WithCode(a_path, IsoCode.LanguageCode()); }

  const LocIsoCode IsoCode;

 private:
  static AssetPath WithCode(const AssetPath& a_path, const std::string& a_code);

  AssetFactory& m_factory;
  std::unordered_map<std::string, std::string> m_assetByAp;  // keys are in factory form
};

}  // namespace qorv
