/*
 * Turns a template id, a path or a "TID:" text into loaded content, new scene copies or their
 * components. A load by id first asks the manifest in Assets for a path; the path is then
 * exchanged for its version in the player's language, if there is one, and goes to Content without
 * its extension. Asynchronous loads take the same steps, but wait for an Operation and convert its
 * result at the end. VerifyLoaded must run before the lookups, because they dereference Assets
 * directly.
 */
#include "assets/AssetFactory.h"

#include <optional>

#include "assets/AssetManifest.h"
#include "assets/InstalledAssets.h"
#include "assets/LocaleManifest.h"
#include "engine/content/AssetTable.h"
#include "engine/content/Content.h"
#include "engine/content/TemplateObject.h"
#include "engine/device/Device.h"
#include "engine/routines/Operation.h"
#include "engine/storage/Preferences.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Types.h"
#include "localisation/LocaleRegistry.h"
#include "localisation/QVLocale.h"
#include "net/ClientConfig.h"

namespace qorv {

QORV_DESCRIBE(AssetFactory) {}

LogSubSystem& AssetFactory::SubSys = LogSubSystem::Create("AST_FAC", LogLevel::All);

namespace {

constexpr std::string_view c_idPrefix = "TID:";

// Holds the version shared by WebVersion and SetWebVersion. It is empty until one of them has run.
// As a local static it is created on first use, so callers do not depend on the initialisation
// order of other files.
std::optional<AssetFactory::ClientVersion>& StoredWebVersion() {
  static std::optional<AssetFactory::ClientVersion> m_webVersion;
  return m_webVersion;
}

// Assets of different classes can have the same address. If the caller accepts any class, the extension of the path
// determines the class.
const TypeInfo& ClassFor(const TypeInfo& a_class, const AssetPath& a_path) {
  const bool isAny = &a_class == &EngineObject::StaticType();
  return isAny && a_path.HasExtension() ? AssetTable::ClassOf(a_path.Path()) : a_class;
}

}  // namespace

// --- Initialisation ---

void AssetFactory::OnCreateInstance() {
  BeginStart();
  InstallAssets();
}

// Runs from OnCreateInstance and again from OnStarted, so Initialize must tolerate repeated calls.
// The second time, VerifyLoaded keeps the existing manifest, and SetLocalePreference returns early
// if the language is already current.
void AssetFactory::BeginStart() {
  m_started = true;
  Initialize();
}

void AssetFactory::Initialize() {
  VerifyLoaded();
  SetLocalePreference(GetLocalePreference().CultureCode());
}

bool AssetFactory::VerifyLoaded() {
  if (Assets) return false;
  // The manifest exists even if the shipped one is missing or damaged, since Load then leaves it
  // empty. Lookups find nothing in that case instead of dereferencing null.
  Assets = New<AssetManifest>();
  Assets->Load();
  return true;
}

// --- URLs of releases ---

std::string AssetFactory::BundleBaseURL() {
  return Fill(ClientConfig::Get().Get(BUNDLE_URL_KEY), "");
}

std::string AssetFactory::BundleReleaseURL() {
  const std::string& release = WebVersion().Release();
  // The slash is added only together with a release: "r5" inserts "r5/", while an empty release
  // inserts nothing and gives the same URL as BundleBaseURL.
  return Fill(ClientConfig::Get().Get(BUNDLE_URL_KEY), release.empty() ? "" : release + "/");
}

const ClientVersion& AssetFactory::WebVersion() {
  std::optional<ClientVersion>& version = StoredWebVersion();
  // The local version is read only if SetWebVersion has not run before. The returned reference
  // points into the shared storage, so a later SetWebVersion changes what its holder sees.
  if (!version) version = ClientVersion::ConfigVersion().LocalVersion();
  return *version;
}

void AssetFactory::SetWebVersion(ClientVersion a_version) {
  StoredWebVersion() = std::move(a_version);
}

// --- Language ---

LocaleRegistry AssetFactory::GetLocaleChoices() {
  return LocaleRegistry::FromFile();
}

LocIsoCode AssetFactory::GetDefaultLocale() {
  return LocIsoCode::FromSystemLanguage(Device::Facts().language, GetLocaleChoices().DefaultEntry());
}

// Uses the stored code, or the name of the current QVLocale if nothing is stored. Only an empty
// code leads to the language of the device; a code that is not among the choices gives the default
// entry.
LocIsoCode AssetFactory::GetLocalePreference() {
  const std::string code = Preferences::Get(LocaleManifest::PREFERRED_LOCALE_KEY, QVLocale::Get().Name());
  if (code.empty()) return GetDefaultLocale();
  const LocaleRegistry choices = GetLocaleChoices();
  const LocIsoCode* found = choices.FindByCultureCode(code);
  return found ? *found : choices.DefaultEntry();
}

bool AssetFactory::SetLocalePreference(std::string_view a_cultureCode) {
  const LocaleRegistry choices = GetLocaleChoices();
  const LocIsoCode* found = choices.FindByCultureCode(a_cultureCode);
  const LocIsoCode& chosen = found ? *found : choices.DefaultEntry();
  if (QVLocale::Get().Name() == chosen.CultureCode()) return false;
  CreateLocaleManifest(chosen);
  Preferences::Set(LocaleManifest::PREFERRED_LOCALE_KEY, a_cultureCode);
  Preferences::Save();
  return true;
}

Ref<LocaleManifest> AssetFactory::CreateLocaleManifest(const LocIsoCode& a_locale) {
  Ref<LocaleManifest> manifest = New<LocaleManifest>(*this, a_locale);
  manifest->Load();
  // Set only after Load, so a load that throws leaves the previous manifest in use.
  Locale = manifest;
  // Must be called last: listeners reload their texts during this call, through the new manifest.
  QVLocale::Get().SetLocale(a_locale);
  return manifest;
}

AssetPath AssetFactory::GetLocalizedAssetPath(const AssetPath& a_assetPath) const {
  AssetPath localized = Locale ? Locale->GetLocalizedAssetPath(a_assetPath) : AssetPath();
  return localized.IsEmpty() ? a_assetPath : localized;
}

// --- Ids and paths ---

bool AssetFactory::IsAssetAvailable(int32_t a_id) {
  return Assets->IsAssetAvailable(a_id);
}
bool AssetFactory::IsAssetAvailable(const AssetPath& a_assetPath) {
  return (*Assets)[a_assetPath] != 0;
}
bool AssetFactory::IsAssetAvailableByObjectName(const std::string& a_name) {
  return Assets->IDOfObjectName(a_name) != 0;
}
int32_t AssetFactory::FindID(const AssetPath& a_assetPath, bool) {
  return (*Assets)[a_assetPath];
}
int32_t AssetFactory::FindIDByObjectName(const std::string& a_name, bool) {
  return Assets->IDOfObjectName(a_name);
}
AssetPath AssetFactory::FindAssetPath(int32_t a_id, bool) {
  return (*Assets)[a_id];
}
int32_t AssetFactory::FindTID(const AssetPath& a_assetPath) {
  return GetTIDFromObject(LoadAsset<EngineObject>(std::string_view(a_assetPath.FactoryPath())).Get());
}

int32_t AssetFactory::GetTIDFromObject(const EngineObject* a_object) {
  if (!a_object || a_object->Destroyed()) return 0;
  // An asset that is itself an ITemplate gives its own id. Otherwise the id comes from the
  // TemplateID of the scene object, or of the owner if the asset is a component.
  if (const auto* own = dynamic_cast<const ITemplate*>(a_object)) return own->TID();
  const auto* object = dynamic_cast<const SceneObject*>(a_object);
  if (const auto* component = dynamic_cast<const Component*>(a_object)) object = &component->Owner();
  return object ? TemplateID::IdOf(object->Get<TemplateID>()) : 0;
}

// --- Loading ---

Ref<EngineObject> AssetFactory::LoadAsset(const TypeInfo& a_class, int32_t a_id) {
  const AssetPath path = FindAssetPath(a_id);
  return path.IsEmpty() ? nullptr : LoadAsset(a_class, path);
}

Ref<EngineObject> AssetFactory::LoadAsset(const TypeInfo& a_class, std::string_view a_asset) {
  if (!a_asset.starts_with(c_idPrefix)) return LoadAsset(a_class, AssetPath(a_asset));
  int32_t id = 0;
  // For "TID:7" the text after the four characters of the prefix gives id 7. A text such as
  // "TID:x" throws instead of being tried as a path.
  if (!TryParse(a_asset.substr(c_idPrefix.size()), id)) {
    throw FormatError(std::string(a_asset) + " has no template id");
  }
  return LoadAsset(a_class, id);
}

Ref<EngineObject> AssetFactory::LoadAsset(const TypeInfo& a_class, const AssetPath& a_assetPath) {
  return LoadAssetNoValidate(a_class, a_assetPath, "LoadAsset");
}

Ref<EngineObject> AssetFactory::LoadAssetNoValidate(const TypeInfo& a_class, const AssetPath& a_assetPath, const char*,
                                                    bool a_localize) {
  const AssetPath path = a_localize ? GetLocalizedAssetPath(a_assetPath) : a_assetPath;
  // The class is chosen while the localised path still has its extension, because Content gets the
  // path without it.
  return Content::Load(ClassFor(a_class, path), path.PathWithoutExtension());
}

Ref<EngineObject> AssetFactory::ConvertToType(const Ref<EngineObject>& a_object, const TypeInfo& a_class) {
  if (!a_object || a_object->Type().Fits(a_class)) return a_object.Get();
  // Only components and interfaces are searched for on a scene object. For any other class that
  // the object does not fit, the result is null.
  const bool isPart = a_class.Is(Component::StaticType()) || a_class.Kind() == TypeKind::Interface;
  const Ref<SceneObject> object = As<SceneObject>(a_object);
  return object && isPart ? object->Get(a_class) : nullptr;
}

SceneObject* AssetFactory::InstantiateAsset(int32_t a_id) {
  const AssetPath path = FindAssetPath(a_id);
  return path.IsEmpty() ? nullptr : InstantiateAsset(path);
}

SceneObject* AssetFactory::InstantiateAsset(const AssetPath& a_assetPath) {
  const Ref<SceneObject> source =
      As<SceneObject>(LoadAssetNoValidate(SceneObject::StaticType(), a_assetPath, "InstantiateAsset"));
  return source ? SceneObject::Clone(*source) : nullptr;
}

Component* AssetFactory::InstantiateComponent(const TypeInfo& a_class, int32_t a_id) {
  const AssetPath path = FindAssetPath(a_id);
  return path.IsEmpty() ? nullptr : InstantiateComponent(a_class, path);
}

Component* AssetFactory::InstantiateComponent(const TypeInfo& a_class, const AssetPath& a_assetPath) {
  SceneObject* copy = InstantiateAsset(a_assetPath);
  Component* component = copy ? copy->Get(a_class) : nullptr;
  // Without this, a copy that lacks the component would stay in the scene, while the caller gets
  // null and has no pointer to remove it.
  if (!component) DestroyNow(copy);
  return component;
}

// --- Asynchronous loading ---

Routine AssetFactory::AsyncLoadAsset(const TypeInfo& a_class, int32_t a_id, LoadDelegate a_delegate) {
  AssetPath path = FindAssetPath(a_id);
  if (path.IsEmpty()) {
    // The delegate must be called here, because the overload by path, which otherwise calls it, is
    // not started.
    if (a_delegate) a_delegate(nullptr);
    co_return;
  }
  const RoutineHandle load = Start(AsyncLoadAsset(a_class, std::move(path), std::move(a_delegate)));
  co_await Done(load);
}

Routine AssetFactory::AsyncLoadAsset(const TypeInfo& a_class, AssetPath a_assetPath, LoadDelegate a_delegate) {
  Ref<Operation> pending;
  bool isHandedOver = false;
  // The captured locals live in the frame of this routine, which waits until the load has
  // finished, so the references stay valid. An override that already has the object can pass it
  // here; isHandedOver then prevents a second call of a_delegate below.
  AsyncLoadDelegate onLoaded = [&](const AssetPath&, const Ref<Operation>& a_operation, EngineObject* a_object) {
    pending = a_operation;
    isHandedOver = a_object != nullptr;
    if (a_object && a_delegate) a_delegate(a_object);
  };
  Routine load = AsyncLoadAssetNoAssetDereference(a_class, a_assetPath, std::move(onLoaded));
  co_await Through(std::move(load));
  if (isHandedOver || !a_delegate) co_return;
  // If there is neither an operation nor an object, the delegate is called with null.
  const Ref<EngineObject> object =
      pending ? DereferenceObjectFromAsyncLoad(a_class, a_assetPath, pending) : Ref<EngineObject>();
  a_delegate(object.Get());
}

Routine AssetFactory::AsyncLoadAssetNoAssetDereference(const TypeInfo& a_class, AssetPath a_assetPath,
                                                       AsyncLoadDelegate a_delegate) {
  const Ref<Operation> operation = AsyncLoadAssetNoValidate(a_class, a_assetPath);
  // Waits first, then passes on the finished operation with a null object, so that AsyncLoadAsset
  // takes the result through DereferenceObjectFromAsyncLoad.
  co_await Done(operation);
  if (a_delegate) a_delegate(a_assetPath, operation, nullptr);
}

Ref<Operation> AssetFactory::AsyncLoadAssetNoValidate(const TypeInfo& a_class, const AssetPath& a_assetPath,
                                                      bool a_localize) {
  // Path and class must be chosen as in LoadAssetNoValidate, or the same request could give
  // different assets when loaded asynchronously.
  const AssetPath path = a_localize ? GetLocalizedAssetPath(a_assetPath) : a_assetPath;
  return Content::LoadLater(ClassFor(a_class, path), path.PathWithoutExtension());
}

Ref<EngineObject> AssetFactory::DereferenceObjectFromAsyncLoad(const TypeInfo& a_class, const AssetPath&,
                                                               const Ref<Operation>& a_asyncOperation) {
  return GetAssetFromAsyncRequest(a_class, a_asyncOperation);
}

Ref<EngineObject> AssetFactory::GetAssetFromAsyncRequest(const TypeInfo& a_class, const Ref<Operation>& a_request) {
  return a_request ? ConvertToType(a_request->ResultAs<EngineObject>(), a_class) : nullptr;
}

// Finds the class by its name, so this code needs no direct reference to it. Calling the getter of
// "Instance" is the whole effect, and its result is discarded.
void AssetFactory::StartAnalytics() {
  const TypeInfo* analytics = Types::FindByFullName("Platform.Analytics.Analytics");
  const StaticInfo* instance = analytics ? analytics->FindStatic("Instance") : nullptr;
  if (instance) instance->get();
}

}  // namespace qorv
