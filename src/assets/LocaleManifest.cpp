/*
 * Maps asset paths to the names of their localised files. Load fetches the XML file through the
 * factory, deserialises it to an LMList and passes its entries to Add. Add and the lookup both
 * convert paths to factory form, so "Assets/Bundles/UI/Title.png" and "UI/Title.png" find the same
 * entry.
 */
#include "assets/LocaleManifest.h"

#include "assets/AssetFactory.h"
#include "engine/content/Asset.h"
#include "foundation/text/Fill.h"
#include "foundation/types/FieldAttributes.h"
#include "serialization/formats/SerializerXML.h"

namespace qorv {

QORV_DESCRIBE(LMEntry) {
  type.With(New<PropertyFlagsAttribute>());
  QORV_FIELDS(ap, nm);
}
QORV_DESCRIBE(LMList) {
  type.Add("items", &Self::items).With(New<PropertyFlagsAttribute>());
}
QORV_DESCRIBE(LocaleManifest) {}

LocaleManifest::LocaleManifest(AssetFactory& a_factory, LocIsoCode a_locale)
    : IsoCode(std::move(a_locale)), m_factory(a_factory) {}

void LocaleManifest::Load() {
  // Comes before loading so that entries from an earlier call do not survive when the file is
  // missing.
  Clear();
  const AssetPath path(std::string(STRING_DIRECTORY) + "/" + Fill(MANIFEST_FILE, IsoCode.CultureCode()));
  const Ref<TextResource> text = m_factory.LoadAsset<TextResource>(path);
  if (!text) return;
  SerializerXML loader;
  Load(loader, *text);
}

void LocaleManifest::Load(SerializerXML& a_loader, const TextResource& a_text) {
  Clear();
  try {
    a_loader.SetData(std::string(a_text.Text()));
    const Value root = a_loader.Load();
    const Ref<LMList> list = As<LMList>(root.GetObject());
    // Reached with null if the root is not an LMList; the manifest then stays empty.
    if (!list) return;
    for (const Ref<LMEntry>& entry : list->items) {
      if (entry) Add(AssetPath(entry->ap), entry->nm);
    }
  } catch (const std::exception&) {  // the unlocalised assets are used instead
  }
}

void LocaleManifest::Add(const AssetPath& a_path, const std::string& a_localizedName) {
  // An empty name must not be stored because the lookup returns an empty text for "not localised".
  // If a path occurs twice, the later name wins.
  if (!a_path.IsEmpty() && !a_localizedName.empty()) m_assetByAp[a_path.FactoryPath()] = a_localizedName;
}

const std::string& LocaleManifest::operator[](const AssetPath& a_path) const {
  // Static because the function returns a reference, which must outlive the call.
  static const std::string none;
  const auto entry = m_assetByAp.find(a_path.FactoryPath());
  return entry == m_assetByAp.end() ? none : entry->second;
}

AssetPath LocaleManifest::GetLocalizedAssetPath(const AssetPath& a_path) const {
  const std::string& name = (*this)[a_path];
  return name.empty() ? AssetPath() : AssetPath(a_path.Directory() + "/" + name);
}

AssetPath LocaleManifest::WithCode(const AssetPath& a_path, const std::string& a_code) {
  return AssetPath(a_path.PathWithoutExtension() + "." + a_code + a_path.Extension());
}

}  // namespace qorv
