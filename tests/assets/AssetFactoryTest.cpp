#include "assets/AssetFactory.h"

#include <gtest/gtest.h>

#include "assets/AssetManifest.h"
#include "assets/LocaleManifest.h"
#include "driver/TestClock.h"
#include "engine/content/Asset.h"
#include "engine/content/TemplateObject.h"
#include "engine/device/Device.h"
#include "engine/scene/Scenes.h"
#include "engine/storage/Preferences.h"
#include "engine/view/Texture.h"
#include "foundation/text/NumberFormat.h"
#include "localisation/QVLocale.h"
#include "net/ClientConfig.h"
#include "serialization/ports/AssetPort.h"
#include "tests/engine/content/ContentFiles.h"
#include "tests/support/NewProcess.h"

namespace qorv {
namespace {

using std::string_literals::operator""s;

// A PNG file with one pixel.
const std::string c_picture(
    "\211\120\116\107\015\012\032\012\000\000\000\015\111\110\104\122\000\000\000\001\000\000\000\001\010"
    "\006\000\000\000\037\025\304\211\000\000\000\015\111\104\101\124\170\332\143\144\370\317\120\017\000"
    "\003\206\001\200\132\064\175\153\000\000\000\000\111\105\116\104\256\102\140\202",
    70);

std::string Localized(const std::string& a_path, const std::string& a_name) {
  return R"(<Objects><Class Name="class LMList"><items><Class Name="class LMEntry"><ap>)" + a_path + "</ap><nm>" +
         a_name + "</nm></Class></items></Class></Objects>";
}

TEST(AssetFactory, StoresDeviceLanguageAtFirstStart) {
  const ContentFiles files{{"resources/LocaleRegistry.txt", " en-US, zh-HK|zh_CN ,fr-FR\n"},
                           {"resources/Strings/LocaleManifest.zh-HK.xml", Localized("UI/Title.png", "chinese.png")}};
  for (const SystemLanguage language : {SystemLanguage::Chinese, SystemLanguage::French}) {
    InNewProcess([&] {
      Device::Facts().language = language;
      const AssetFactory* factory = AssetFactory::Instance();
      EXPECT_EQ(QVLocale::Get().IsoCode(), "zh_CN");
      EXPECT_EQ(Culture::Current().name, "zh-HK");
      EXPECT_EQ((*factory->Locale)[AssetPath("Assets/Bundles/UI/Title.png")], "chinese.png");
      EXPECT_EQ(Preferences::Get("PreferredLocale", ""), "zh-HK");
    });
  }
}

TEST(AssetFactory, LoadsLocalizedAssets) {
  const ContentFiles files{{"resources/LocaleRegistry.txt", "en-US,fr-FR"},
                           {"resources/Common/AssetManifest.bytes", "\1\0\0\0\7\0\0\0\14UI/Title.png"s},
                           {"resources/Strings/LocaleManifest.fr-FR.xml", Localized("UI/Title.png", "Title.fr-FR.png")},
                           {"resources/UI/Title.png", c_picture},
                           {"resources/UI/Title.fr-FR.png", c_picture}};
  AssetFactory& factory = AssetFactory::Get();
  EXPECT_EQ(factory.LoadAsset<Texture>("TID:7")->Name(), "Title");

  std::string seen;  // listeners already get the localised assets of the new language
  QVLocale::Get().OnLocaleChanged.Add(nullptr, [&](const Culture&, const std::string& a_isoCode) {
    seen += a_isoCode + " " + factory.LoadAsset<Texture>(7)->Name() + ";";
  });
  EXPECT_TRUE(factory.SetLocalePreference("fr-FR"));
  EXPECT_FALSE(factory.SetLocalePreference("fr-FR"));
  EXPECT_EQ(factory.LoadAsset<Texture>("UI/Title.png")->Name(), "Title.fr-FR");
  EXPECT_TRUE(factory.SetLocalePreference("xx-XX"));  // an unknown language selects the default one
  EXPECT_EQ(Preferences::Get("PreferredLocale", ""), "xx-XX");
  EXPECT_EQ(seen, "fr_FR Title.fr-FR;en_US Title;");

  EXPECT_FALSE(factory.LoadAsset<Texture>("TID:8"));
  EXPECT_FALSE(factory.LoadAsset<TextResource>(7));
  EXPECT_THROW(factory.LoadAsset<Texture>("TID:abc"), FormatError);
  EXPECT_FALSE(factory.LoadAsset<TextResource>("../LocaleRegistry.txt"));
}

struct TemplatesTest : testing::Test {
  TestClock clock;
  ContentFiles files{{"resources/Units/Knight.tree", R"({"id": 101})"},
                     {"resources/Units/Knight.txt", "He is brave."}};  // has the same address as the tree
  AssetFactory& factory = AssetFactory::Get();
};

TEST_F(TemplatesTest, InstantiatesById) {
  SceneObject* copy = factory.InstantiateAsset(101);
  ASSERT_TRUE(copy);
  EXPECT_EQ(AssetFactory::GetTIDFromObject(copy), 101);
  EXPECT_EQ(factory.FindTID(AssetPath("Units/Knight.tree")), 101);
  EXPECT_EQ(factory.FindIDByObjectName("Knight"), 101);
  EXPECT_TRUE(factory.InstantiateComponent<TemplateID>(101));
  const size_t before = Scenes::All(SceneObject::StaticType()).size();
  EXPECT_FALSE(factory.InstantiateComponent<AssetFactory>(101));
  EXPECT_EQ(Scenes::All(SceneObject::StaticType()).size(), before);
  EXPECT_FALSE(factory.InstantiateAsset(102));
  // The assets are available through AssetPort as well.
  EXPECT_EQ(AssetPort::Get().LoadAsset(101), factory.LoadAsset<SceneObject>(101));
  EXPECT_EQ(AssetPort::Get().LoadText("Units/Knight.txt"), "He is brave.");
}

TEST_F(TemplatesTest, AlwaysCallsDelegateOfAsyncLoad) {
  std::string answers;
  const LoadDelegate note = [&](EngineObject* a_object) { answers += a_object ? a_object->Name() + ";" : "none;"; };
  factory.Start(factory.AsyncLoadAsset<EngineObject>(102, note));
  EXPECT_EQ(answers, "none;");
  factory.Start(factory.AsyncLoadAsset<EngineObject>(101, note));
  factory.Start(factory.AsyncLoadAsset<EngineObject>(AssetPath("Units/Nobody.tree"), note));
  EXPECT_EQ(answers, "none;");
  TestClock::Frames(4);
  EXPECT_EQ(answers, "none;Knight;none;");
}

// Returns neither an operation nor an object, as for a missing bundle.
class EmptyFactory final : public AssetFactory {
 public:
  Routine AsyncLoadAssetNoAssetDereference(const TypeInfo&, AssetPath a_path, AsyncLoadDelegate a_delegate) override {
    a_delegate(a_path, nullptr, nullptr);
    co_return;
  }
};

TEST_F(TemplatesTest, CallsDelegateForMissingBundle) {
  EmptyFactory empty;
  int answers = 0;
  factory.Start(empty.AsyncLoadAsset<EngineObject>(AssetPath("a"), [&](EngineObject* a_object) {
    EXPECT_FALSE(a_object);
    ++answers;
  }));
  EXPECT_EQ(answers, 1);
}

TEST(ClientVersion, StoresReleasePerVersion) {
  Folders::Set({Folders::Files(), Folders::Cache(), Folders::Files() + "/data", "", Folders::Application()});
  Files::MakeFolders(Folders::Data());
  Files::Replace(Folders::Data() + "/ClientConfig.xml",
                 "<Configuration><AppVersion> 1.8a </AppVersion><Revision>r0</Revision>"
                 "<BundleBaseURL>http://h/c/{0}</BundleBaseURL></Configuration>");
  InNewProcess([] {
    ClientConfig::Instance();
    EXPECT_EQ(AssetFactory::WebVersion().ToString(), "1.8A");
    EXPECT_TRUE(AssetFactory::WebVersion().IsUnpatched());
    EXPECT_EQ(AssetFactory::BundleReleaseURL(), "http://h/c/");
    ClientVersion::FromText("1.8a r12 more").SetLocalRelease();
    EXPECT_EQ(Preferences::Get("RK_1.8A", ""), "r12");
  });
  InNewProcess([] {
    ClientConfig::Instance();
    EXPECT_EQ(AssetFactory::WebVersion(), ClientVersion::FromText("1.8A/r12"));
    EXPECT_EQ(AssetFactory::BundleReleaseURL(), "http://h/c/r12/");
    EXPECT_EQ(AssetFactory::BundleBaseURL(), "http://h/c/");
  });
  EXPECT_EQ(ClientVersion::FromText(" / "), ClientVersion());
}

}  // namespace
}  // namespace qorv
