// Which assets are there in one language, and under which file name, from "Strings/LocaleManifest.fr-FR.xml". The asset
// factory asks it at every load.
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
  std::string ap;  // the path that the game asks for
  std::string nm;  // the file beside it
};

// The stored form.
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

  // Empty when the file is missing or damaged.
  void Load();
  void Load(SerializerXML& a_loader, const TextResource& a_text);
  void Add(const AssetPath& a_path, const std::string& a_localizedName);
  void Clear() { m_assetByAp.clear(); }

  int32_t Count() const { return static_cast<int32_t>(m_assetByAp.size()); }
  bool IsEmpty() const { return m_assetByAp.empty(); }
  const std::string& operator[](const AssetPath& a_path) const;  // the file name; empty: there is none
  AssetPath GetLocalizedAssetPath(const AssetPath& a_path) const;

  // How such files are called: "UI/Title.fr-FR.png", "UI/Title.fr.png". Loading goes by the manifest alone.
  AssetPath ToLocale(const AssetPath& a_path) const { return WithCode(a_path, IsoCode.CultureCode()); }
  AssetPath ToLanguage(const AssetPath& a_path) const { return WithCode(a_path, IsoCode.LanguageCode()); }

  const LocIsoCode IsoCode;

 private:
  static AssetPath WithCode(const AssetPath& a_path, const std::string& a_code);

  AssetFactory& m_factory;
  std::unordered_map<std::string, std::string> m_assetByAp;  // by the factory form
};

}  // namespace qorv
