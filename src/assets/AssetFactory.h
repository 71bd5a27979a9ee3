// Turns the name of a piece of content into the content: a template id, a path or a text "TID:7" becomes an asset, a
// new copy of a scene object, or a component of such a copy. An asset that is there in the player's language is taken
// in that. Also chooses the language, and knows where releases of the content lie on the web.
//
//   Ref<Sprite> icon = AssetFactory::Instance()->LoadAsset<Sprite>(1421368116);
//
// Nothing is reported for what is not there: the answer is none, 0 or false. The patcher derives from this class, is
// made in its place, and takes content from bundles first. Main thread only.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "assets/AssetPath.h"
#include "assets/ClientVersion.h"
#include "engine/routines/Routine.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class AssetManifest;
class LocaleManifest;
class LocaleRegistry;
class LocIsoCode;
class LogSubSystem;

// Called when a load over several frames has ended; with none when nothing came of it.
using LoadDelegate = std::function<void(EngineObject* a_pObject)>;
// The same for loads whose result is still to be taken out of the operation. Gets an operation, an object, or neither.
using AsyncLoadDelegate =
    std::function<void(const AssetPath& a_assetPath, const Ref<Operation>& a_operation, EngineObject* a_object)>;

class AssetFactory : public MonoSingleton<AssetFactory> {
  QORV_TYPE(AssetFactory, MonoSingleton<AssetFactory>)
 public:
  using ClientVersion = qorv::ClientVersion;

  static constexpr const char* SCENE_LEVEL_PATH = "Assets/Scenes/Levels/";
  static constexpr const char* BUNDLES_FOLDER = "Assets/Bundles/";
  static constexpr const char* RESOURCES_FOLDER = "Assets/Resources/";
  static constexpr const char* BUILD_REFERENCE_NAME = "AssetsToIncludeInBuilds";
  static constexpr const char* CLIENT_VERSION = "ClientVersion.txt";
  static constexpr const char* BUNDLE_URL_KEY = "BundleBaseURL";
  static constexpr const char* CLIENT_VERSION_URL_KEY = "ClientVersionURL";
  static constexpr const char* APP_VERSION_KEY = "AppVersion";
  static constexpr const char* CLIENT_UPDATE_URL_KEY = "ClientUpdateURL";
  static constexpr const char* REVISION_KEY = "Revision";

  static LogSubSystem& SubSys;

  AssetFactory() = default;
  bool DestroyGameObjectOnQuit() const override { return false; }
  void OnCreateInstance() override;
  void OnStarted() override { BeginStart(); }
  virtual bool BundlesEnabled() { return false; }
  virtual void Initialize();
  // Loads the built-in table; false when there is one already.
  bool VerifyLoaded();

  // Addresses on the web, from the client's configuration: they throw before that is loaded.
  static std::string BundleBaseURL();
  static std::string BundleReleaseURL();
  // At first the one that was built, with the release that the device remembers.
  static const ClientVersion& WebVersion();
  static void SetWebVersion(ClientVersion a_version);

  // The player's language.
  static LocaleRegistry GetLocaleChoices();
  static LocIsoCode GetDefaultLocale();  // the device's, if it is one of the choices' languages
  static LocIsoCode GetLocalePreference();
  // By its culture code. False when that language is current already; nothing is stored then.
  bool SetLocalePreference(std::string_view a_cultureCode);
  Ref<LocaleManifest> CreateLocaleManifest(const LocIsoCode& a_locale);

  virtual bool IsAssetAvailable(int32_t a_id);
  virtual bool IsAssetAvailable(const AssetPath& a_assetPath);
  virtual bool IsAssetAvailableByObjectName(const std::string& a_name);
  virtual int32_t FindID(const AssetPath& a_assetPath, bool a_suppressErrors = false);
  virtual int32_t FindIDByObjectName(const std::string& a_name, bool a_suppressErrors = false);
  virtual AssetPath FindAssetPath(int32_t a_id, bool a_suppressErrors = false);
  int32_t FindTID(const AssetPath& a_assetPath);  // the one that the asset itself carries
  static int32_t GetTIDFromObject(const EngineObject* a_object);

  // T is the class that is wanted, or a component or interface on the root of a scene object.
  template <class T>
  auto LoadAsset(int32_t a_id) {
    return As<T>(LoadAsset(T::StaticType(), a_id));
  }
  // A path or "TID:" and the id; throws FormatError when that is no number.
  template <class T>
  auto LoadAsset(std::string_view a_asset) {
    return As<T>(LoadAsset(T::StaticType(), a_asset));
  }
  template <class T>
  auto LoadAsset(const AssetPath& a_assetPath) {
    return As<T>(LoadAsset(T::StaticType(), a_assetPath));
  }
  virtual Ref<EngineObject> LoadAsset(const TypeInfo& a_class, int32_t a_id);
  Ref<EngineObject> LoadAsset(const TypeInfo& a_class, std::string_view a_asset);
  virtual Ref<EngineObject> LoadAsset(const TypeInfo& a_class, const AssetPath& a_assetPath);
  // The object itself, or its component of that class; else none.
  static Ref<EngineObject> ConvertToType(const Ref<EngineObject>& a_object, const TypeInfo& a_class);

  // A new copy in the scene, which owns it. A copy without the wanted component does not stay.
  virtual SceneObject* InstantiateAsset(int32_t a_id);
  virtual SceneObject* InstantiateAsset(const AssetPath& a_assetPath);
  template <class T>
  T* InstantiateComponent(int32_t a_id) {
    return As<T>(InstantiateComponent(T::StaticType(), a_id));
  }
  template <class T>
  T* InstantiateComponent(const AssetPath& a_assetPath) {
    return As<T>(InstantiateComponent(T::StaticType(), a_assetPath));
  }
  virtual Component* InstantiateComponent(const TypeInfo& a_class, int32_t a_id);
  virtual Component* InstantiateComponent(const TypeInfo& a_class, const AssetPath& a_assetPath);

  // Over several frames; the caller runs the routine. The delegate is called in every case.
  template <class T>
  Routine AsyncLoadAsset(int32_t a_id, LoadDelegate a_delegate) {
    return AsyncLoadAsset(T::StaticType(), a_id, std::move(a_delegate));
  }
  template <class T>
  Routine AsyncLoadAsset(AssetPath a_assetPath, LoadDelegate a_delegate = nullptr) {
    return AsyncLoadAsset(T::StaticType(), std::move(a_assetPath), std::move(a_delegate));
  }
  virtual Routine AsyncLoadAsset(const TypeInfo& a_class, int32_t a_id, LoadDelegate a_delegate);
  Routine AsyncLoadAsset(const TypeInfo& a_class, AssetPath a_assetPath, LoadDelegate a_delegate);
  // For who steps the routine by hand: the operation may not be done yet when the delegate gets it.
  virtual Routine AsyncLoadAssetNoAssetDereference(const TypeInfo& a_class, AssetPath a_assetPath,
                                                   AsyncLoadDelegate a_delegate);
  virtual Ref<EngineObject> DereferenceObjectFromAsyncLoad(const TypeInfo& a_class, const AssetPath& a_assetPath,
                                                           const Ref<Operation>& a_asyncOperation);

  static void StartAnalytics();  // where there are any

  Ref<AssetManifest> Assets;
  Ref<LocaleManifest> Locale;  // none until a language was chosen

 protected:
  AssetPath GetLocalizedAssetPath(const AssetPath& a_assetPath) const;
  virtual Ref<EngineObject> LoadAssetNoValidate(const TypeInfo& a_class, const AssetPath& a_assetPath,
                                                const char* a_callerName, bool a_localize = true);
  virtual Ref<Operation> AsyncLoadAssetNoValidate(const TypeInfo& a_class, const AssetPath& a_assetPath,
                                                  bool a_localize = true);
  virtual Ref<EngineObject> GetAssetFromAsyncRequest(const TypeInfo& a_class, const Ref<Operation>& a_request);

 private:
  void BeginStart();

  bool m_started = false;
};

}  // namespace qorv
