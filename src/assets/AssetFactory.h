// Loads content by template id, by path, or by a text such as "TID:7". Returns assets, new copies of scene objects, or
// components of such copies. If there is a version of an asset in the player's language, that version is loaded. This
// class also selects the language and provides the URLs of content releases.
//
//   Ref<Sprite> icon = AssetFactory::Get().LoadAsset<Sprite>(1421368116);
//
// Missing assets are not logged: functions return null, 0 or false. The game uses the derived class
// AssetFactoryPatcher, which loads content from bundles first. Main thread only.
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

// Called at the end of an asynchronous load, with null if it has failed.
using LoadDelegate = std::function<void(EngineObject* a_pObject)>;
// Called at the end of an asynchronous load. If a_object is null, DereferenceObjectFromAsyncLoad takes the result from
// a_operation. If both are null, the load has failed.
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
  // Loads the built-in AssetManifest. Returns false if one is loaded already.
  bool VerifyLoaded();

  // URLs from ClientConfig. Throw if the configuration is not loaded yet.
  static std::string BundleBaseURL();
  static std::string BundleReleaseURL();
  // Initially the version of this client, with the release that is stored on the device.
  static const ClientVersion& WebVersion();
  static void SetWebVersion(ClientVersion a_version);

  // The player's language.
  static LocaleRegistry GetLocaleChoices();
  static LocIsoCode GetDefaultLocale();  // the language of the device, if available
  static LocIsoCode GetLocalePreference();
  // Changes the language and stores it. Returns false and stores nothing if it is the current language.
  bool SetLocalePreference(std::string_view a_cultureCode);
  Ref<LocaleManifest> CreateLocaleManifest(const LocIsoCode& a_locale);

  virtual bool IsAssetAvailable(int32_t a_id);
  virtual bool IsAssetAvailable(const AssetPath& a_assetPath);
  virtual bool IsAssetAvailableByObjectName(const std::string& a_name);
  virtual int32_t FindID(const AssetPath& a_assetPath, bool a_suppressErrors = false);
  virtual int32_t FindIDByObjectName(const std::string& a_name, bool a_suppressErrors = false);
  virtual AssetPath FindAssetPath(int32_t a_id, bool a_suppressErrors = false);
  int32_t FindTID(const AssetPath& a_assetPath);  // the id that the asset itself contains
  static int32_t GetTIDFromObject(const EngineObject* a_object);

  // T is the class of the asset, or a component or interface at the root of a scene object.
  template <class T>
  auto LoadAsset(int32_t a_id) {
    return As<T>(LoadAsset(T::StaticType(), a_id));
  }
  // Accepts a path, or "TID:" followed by an id. Throws FormatError if that id is not a number.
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
  // Returns the object itself or its component of that class, or null.
  static Ref<EngineObject> ConvertToType(const Ref<EngineObject>& a_object, const TypeInfo& a_class);

  // Add a new copy to the scene. If it lacks the requested component, it is destroyed again.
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

  // Load the asset over several frames. The caller must start the routine. The delegate is always called.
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
  // For callers that step the routine themselves. The operation may not be done yet when the delegate is called.
  virtual Routine AsyncLoadAssetNoAssetDereference(const TypeInfo& a_class, AssetPath a_assetPath,
                                                   AsyncLoadDelegate a_delegate);
  virtual Ref<EngineObject> DereferenceObjectFromAsyncLoad(const TypeInfo& a_class, const AssetPath& a_assetPath,
                                                           const Ref<Operation>& a_asyncOperation);

  static void StartAnalytics();  // does nothing without an analytics class

  Ref<AssetManifest> Assets;
  Ref<LocaleManifest> Locale;  // null until a language was selected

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
