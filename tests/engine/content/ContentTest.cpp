/*
 * Reads content from text files and checks the resulting objects, the messages about faulty files
 * and the lifetime of loaded assets. The fixture writes an icon and two trees to a separate
 * folder, and a test adds its own files with files.Write, which also makes Content load everything
 * anew. The described classes at the top supply the field types that the files fill in. Tests then
 * load by address, run Content::CheckAll over the whole folder, or advance the clock to let
 * delayed loading and unloading happen.
 */
#include "engine/content/Content.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <filesystem>

#include "driver/TestClock.h"
#include "engine/content/Asset.h"
#include "engine/content/BoundEvent.h"
#include "engine/content/ContentCheck.h"
#include "engine/content/TemplateObject.h"
#include "engine/content/TreeFile.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Label.h"
#include "engine/screen/ScreenRect.h"
#include "engine/view/Sprite.h"
#include "foundation/json/Json.h"
#include "foundation/math/FixedValue.h"
#include "foundation/types/Describe.h"
#include "tests/engine/content/ContentFiles.h"
#include "tests/support/LogLines.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// The values are single bits, so that a list of names in a file can be combined: ["Loud", "Busy"]
// gives 2 | 4 = 6.
enum class Mood { Calm = 1, Loud = 2, Busy = 4 };

}  // namespace
// An explicit specialization has to be declared before the first use that would instantiate the
// template. HintView describes a field of this type long before the enum itself is described at
// the end. The unnamed namespace is closed around it because a specialization must belong to an
// enclosing namespace of its template.
template <>
const TypeInfo& TypeOf<Mood>();
namespace {

// Files can give it as a list in the order of the described fields, such as [1, 2.5], or as an
// object with names. Fields that are left out keep their defaults.
struct Range {
  QORV_STRUCT(Range)
  int from = 0;
  FixedValue to;
  bool operator==(const Range&) const = default;
};
QORV_DESCRIBE_STRUCT(Range) {
  QORV_FIELDS(from, to);
}

class Reward : public Object {
  QORV_TYPE(Reward, Object)
 public:
  int amount = 1;
};
// Stands in a field of type Ref<Reward>, where "type" in the file selects the derived class.
// Without "type" the declared class is created.
class SafeReward final : public Reward {
  QORV_TYPE(SafeReward, Reward)
 public:
  tid safe;
  std::vector<Ref<Reward>> inside;
  std::string m_log;
  // Collects the amounts in the order in which objects finish reading. Nothing clears it, so the
  // test that compares it has to be the first in the process to load Common/Hint.
  static std::vector<int> s_read;
  void OnAfterDeserialize() { s_read.push_back(amount); }
};
std::vector<int> SafeReward::s_read;
QORV_DESCRIBE(Reward) {
  QORV_FIELDS(amount);
}
QORV_DESCRIBE(SafeReward) {
  QORV_FIELDS(safe, inside);
  QORV_METHODS(OnAfterDeserialize);
}

// Has a field for each notation that the trees below use: references by path and address, lists,
// maps, flags, vectors, nested objects and event calls.
class HintView final : public Component {
  QORV_TYPE(HintView, Component)
 public:
  Ref<Label> m_title;
  Ref<Sprite> m_icon;
  float m_delay = 2;
  std::vector<Range> m_ranges;
  std::map<std::string, int> m_counts;
  Mood m_mood = Mood::Calm;
  Vector3 m_size;
  std::vector<Ref<SceneObject>> m_nodes;
  Ref<Reward> m_reward;
  BoundEvent<> onClosed;
  int m_finished = 0;
  // Counts across tests and is not reset. One test expects 0 and a later one 1 and then 2, so a
  // new test that creates an active HintView before them would change their results.
  static int s_created;

  void Finish(int a_how) { m_finished = a_how; }
  void OnClosed() {}
  void OnCreated() override { ++s_created; }
};
int HintView::s_created = 0;
QORV_DESCRIBE(HintView) {
  QORV_FIELDS(m_title, m_icon, m_delay, m_ranges, m_counts, m_mood, m_size);
  // Entries are plain object names such as "Icon" and not paths starting with "#".
  type.Add("m_nodes", &Self::m_nodes).ByName();
  QORV_FIELDS(m_reward, onClosed);
  QORV_METHODS(Finish);
  // Marks a method that an animator clip has to call. Content::CheckAll reports an object with
  // this component if no clip does.
  type.Method("OnClosed", &Self::OnClosed).With(New<AwaitedCall>());
}

class HintSettings final : public TemplateObject {
  QORV_TYPE(HintSettings, TemplateObject)
 public:
  int m_count = 3;
  Ref<HintSettings> m_next;
  // Not described, so files cannot set it. It shows how often the object was told that reading is
  // complete.
  int m_told = 0;
  void OnAfterDeserialize() { ++m_told; }
};
QORV_DESCRIBE(HintSettings) {
  QORV_FIELDS(m_count, m_next);
  QORV_METHODS(OnAfterDeserialize);
}

struct ContentTest : testing::Test {
  // Asking for a component type returns that component of the loaded tree. Repeated calls give the
  // same object as long as the tree stays loaded, so tests use this to look at the original after
  // changing a clone.
  static Ref<HintView> Hint() { return Content::Load<HintView>("Common/Hint"); }
  TestClock clock;
  LogLines logged;
  // The picture is 3 by 2, which lets a test recognize it by its width. Hint.tree reuses
  // CloseButton.tree and overrides some of its values with "set", so most tests depend on both
  // files.
  ContentFiles files{{"resources/Icons/hint.png", Texture::Make(3, 2)->ToPng()},
                     {"resources/Common/CloseButton.tree", R"({"parts": [{"type": "Label", "text": "X"}], "children": [
          {"name": "Icon", "parts": [{"type": "Label"}]}]})"},
                     {"resources/Common/Hint.tree", R"(
        { "id": 1344760248, "name": "Hint", "active": false, "tag": "Building", "layer": "UI",
          "place": {"at": [0, 12, 0], "turn": [0, 90, 0], "scale": 2},
          "parts": [ {"type": "HintView", "m_title": "#Title/Label", "m_icon": "@Icons/hint", "m_delay": 0.5,
                      "m_ranges": [[1, 2.5], {"from": 4}], "m_counts": {"a": 1}, "m_mood": ["Loud", "Busy"],
                      "m_size": {"y": 7}, "m_nodes": ["Icon", "Hint"],
                      "m_reward": {"type": "SafeReward", "amount": 5, "safe": 11, "inside": [
                        {}, {"type": "SafeReward", "amount": 6}]},
                      "onClosed": [{"on": "#/HintView", "call": "Finish", "with": 1}]} ],
          "children": [ {"name": "Title", "rect": {"anchors": [0, 0, 1, 1], "size": [-20, 64]},
                         "parts": [{"type": "Label", "text": "?", "enabled": false}]},
                        {"use": "@Common/CloseButton", "name": "Close",
                         "set": {"#Icon/Label.color": [1, 0, 0], "#/Label.color.a": 0.5, "#Icon.active": false}} ] })"}};
};

TEST_F(ContentTest, ReadsCompleteTrees) {
  const Ref<SceneObject> tree = Content::Load<SceneObject>("Common/Hint");
  ASSERT_TRUE(tree) << logged.Text();
  EXPECT_EQ(tree->Name(), "Hint");
  EXPECT_EQ(tree->Tag(), "Building");
  EXPECT_EQ(tree->Layer(), 5);
  EXPECT_EQ(tree->LocalPosition(), Vector3(0, 12, 0));
  EXPECT_EQ(tree->LocalAngles(), Vector3(0, 90, 0));
  EXPECT_EQ(tree->LocalScale(), Vector3(2, 2, 2));
  EXPECT_EQ(tree->Get<TemplateID>()->TID(), 1344760248);

  const HintView& view = *tree->Get<HintView>();
  EXPECT_EQ(view.m_title, tree->Child(0)->Get<Label>());
  EXPECT_FALSE(view.m_title->Enabled());
  EXPECT_EQ(view.m_icon->Picture()->Width(), 3);
  ASSERT_EQ(view.m_ranges.size(), 2u);
  EXPECT_EQ(view.m_ranges[0].to, FixedValue(2.5f));
  EXPECT_EQ(view.m_ranges[1].from, 4);
  EXPECT_EQ(view.m_counts.at("a"), 1);
  // Loud and Busy together are 2 | 4.
  EXPECT_EQ(static_cast<int>(view.m_mood), 6);
  // The file gives only y, and the other two components keep their zeros.
  EXPECT_EQ(view.m_size, Vector3(0, 7, 0));
  // "Icon" comes from the reused tree and "Hint" is the root itself, so names are looked up in the
  // finished tree and not only among the objects written in this file.
  EXPECT_EQ(view.m_nodes, (std::vector<Ref<SceneObject>>{tree->Child(1)->Child(0), tree}));
  const Ref<SafeReward> safe = As<SafeReward>(view.m_reward);
  ASSERT_TRUE(safe);
  EXPECT_EQ(safe->safe.TID(), 11);
  // The first entry is {}, which creates a plain Reward with its default amount.
  EXPECT_EQ(safe->inside[0]->amount, 1);
  // The inner reward with 6 is told before the outer one with 5, so an object can rely on its
  // nested objects being complete.
  EXPECT_THAT(SafeReward::s_read, ElementsAre(6, 5));

  const SceneObject& close = *tree->Child(1);
  EXPECT_EQ(close.Name(), "Close");
  EXPECT_EQ(close.Get<Label>()->Text(), "X");
  // Only the alpha was overridden, so the other channels stay at 1. The icon below got a list of
  // three numbers, which leaves its alpha at 1.
  EXPECT_EQ(close.Get<Label>()->GetColor(), Color(1, 1, 1, 0.5f));
  EXPECT_EQ(close.Child(0)->Get<Label>()->GetColor(), Color(1, 0, 0, 1));
  EXPECT_FALSE(close.Child(0)->Active());
}

TEST_F(ContentTest, ReadsThousandsOfObjects) {
  std::string children;
  for (int i = 0; i < 20'000; ++i) children += R"({"place":{"at":[1,2,3]}},)";
  // Removes the comma after the last child, which would not be valid JSON.
  children.pop_back();
  const Ref<SceneObject> tree = ReadTree(Json::Parse(R"({"children":[)" + children + "]}"), "Wide");
  EXPECT_EQ(tree->ChildCount(), 20'000);
  DestroyNow(tree);
}

TEST_F(ContentTest, ResizesInsertedTrees) {
  // Anchors at opposite corners with size 0 stretch the object over its whole parent.
  constexpr const char* c_all = R"("rect": {"anchors": [0, 0, 1, 1], "size": [0, 0]})";
  files.Write({{"resources/Fill.tree", std::string("{") + c_all + "}"},
               {"resources/Wide.tree",
                std::string(R"({"rect": {"size": [200, 80]}, "children": [{"use": "@Fill"}, {)") + c_all + "}]}"}});
  files.Write({{"resources/Held.tree", R"({"rect": {"anchors": [0.5, 0], "size": [46, 22]}})"}});
  // Two anchor numbers stand for a single point that serves as both minimum and maximum.
  EXPECT_EQ(Content::Load<SceneObject>("Held")->Rect()->AnchorMax(), Vector2(0.5f, 0));
  const SceneObject* copy = SceneObject::Clone(*Content::Load<SceneObject>("Wide"));
  // Both children must end up at the 200 by 80 of their parent, whether the stretched rect comes
  // from a reused tree or is written in place.
  EXPECT_EQ(copy->Child(0)->Rect()->Size(), Vector2(200, 80));
  EXPECT_EQ(copy->Child(1)->Rect()->Size(), Vector2(200, 80));
}

TEST_F(ContentTest, AddsChildrenToReusedTrees) {
  files.Write({{"resources/Window.tree", R"({"children": [{"name": "Frame", "children": [{"name": "Body"}]},
                                                          {"name": "Foot", "children": [{"name": "Close"}]}]})"},
               {"resources/Shop.tree",
                R"({"use": "@Window", "parts": [{"type": "HintView", "m_title": "#Frame/Body/Text/Label"}],
                   "children": {"#Frame/Body": [{"name": "Text", "parts": [{"type": "Label"}]}, {"name": "Icon"}],
                                "#Foot": [{"name": "Buy"}]}})"}});
  const Ref<SceneObject> shop = Content::Load<SceneObject>("Shop");
  ASSERT_TRUE(shop) << logged.Text();
  const SceneObject& body = *shop->Child(0)->Child(0);
  EXPECT_EQ(body.ChildCount(), 2);
  EXPECT_EQ(shop->Get<HintView>()->m_title, body.Child(0)->Get<Label>());
  EXPECT_EQ(shop->Child(1)->Child(1)->Name(), "Buy");
  // The additions must go to the copy in Shop. Window itself still has only Close below Foot.
  EXPECT_EQ(Content::Load<SceneObject>("Window")->Child(1)->ChildCount(), 1);
}

TEST_F(ContentTest, ReadsStyleBeforeOwnFields) {
  files.Write({{"resources/Calm.style", R"({"m_delay": 2, "m_counts": {"a": 1}})"},
               {"resources/Shop.tree", R"({"parts": [{"type": "HintView", "m_delay": 3, "style": "@Calm"}]})"}});
  const Ref<HintView> hint = Content::Load<HintView>("Shop");
  ASSERT_TRUE(hint) << logged.Text();
  EXPECT_EQ(hint->m_delay, 3);
  EXPECT_EQ(hint->m_counts.size(), 1U);
}

// Such a screen would load, but never close.
TEST_F(ContentTest, ReportsMissingAwaitedCalls) {
  // Builds a tree with a HintView and an animator whose only transition calls the given method.
  // The braces are doubled because fmt would take single ones for placeholders.
  const auto graph = [](const char* a_call) {
    return fmt::format(R"({{"parts": [{{"type": "HintView"}}, {{"type": "Animator",
                            "graph": {{"transitions": [{{"when": "tExit", "call": "{}"}}]}}}}]}})",
                       a_call);
  };
  files.Write({{"resources/Sound.tree", graph("OnClosed")}});
  EXPECT_TRUE(Content::CheckAll()) << logged.Text();
  // One misspelled name causes two messages: the clip calls something unknown, and the awaited
  // OnClosed is called by no clip.
  files.Write({{"resources/Sound.tree", graph("OnClosd")}});
  EXPECT_FALSE(Content::CheckAll());
  EXPECT_EQ(logged.Count("Sound.tree: #: clip tExit calls OnClosd, which no component of this object has"), 1u);
  EXPECT_EQ(logged.Count("Sound.tree: #: no clip of the animator calls HintView.OnClosed"), 1u);
  files.Write({{"resources/Sound.tree", R"({"parts": [{"type": "HintView"}, {"type": "Animator"}]})"}});
  EXPECT_FALSE(Content::CheckAll()) << "without a graph";
}

TEST_F(ContentTest, ReportsClipsWithoutTarget) {
  // The curve at "#.at.y" moves the object itself and is valid. Only "#Door.at.x" lacks a target,
  // so the general message must appear once.
  files.Write({{"resources/Gate.tree", R"({"name": "Gate", "parts": [{"type": "Animator", "graph": {"states": [
      {"name": "Open", "clip": {"curves": {"#.at.y": [[0, 0], [1, 5]], "#Door.at.x": [[0, 0], [1, 5]]}}}]}}]})"}});
  EXPECT_FALSE(Content::CheckAll());
  EXPECT_EQ(logged.Count("has nothing to animate at"), 1u) << logged.Text();
  EXPECT_EQ(logged.Count("has nothing to animate at #Door.at.x"), 1u);
}

TEST_F(ContentTest, ReportsDuplicateMembers) {
  // A repeated name is a fault for the check, which does not silently settle for one of the two
  // values.
  files.Write({{"resources/Twice.tree", R"({"name": "A", "children": [{"name": "B"}], "name": "C"})"}});
  EXPECT_FALSE(Content::CheckAll());
  EXPECT_EQ(logged.Count(R"(Twice.tree: "name" occurs twice (line 1, column)"), 1u) << logged.Text();
}

TEST_F(ContentTest, ReportsDamagedXml) {
  files.Write({{"resources/Formats.xml", "<Events><Event></Events>"}});
  EXPECT_FALSE(Content::CheckAll());
  EXPECT_EQ(logged.Count("Formats.xml: "), 1u) << logged.Text();
}

TEST_F(ContentTest, ClonesHaveOwnPartsAndStayInactive) {
  const Ref<SceneObject> tree = Content::Load<SceneObject>("Common/Hint");
  SceneObject* first = SceneObject::Clone(*tree);
  SceneObject* second = SceneObject::Clone(*tree);
  // References within the tree lead to the clone's own label, while the icon is an asset that both
  // clones share.
  EXPECT_EQ(first->Get<HintView>()->m_title, first->Child(0)->Get<Label>());
  EXPECT_EQ(second->Get<HintView>()->m_title, second->Child(0)->Get<Label>());
  EXPECT_EQ(first->Get<HintView>()->m_icon, second->Get<HintView>()->m_icon);
  EXPECT_EQ(second->Child(0)->Rect()->SizeDelta(), Vector2(-20, 64));
  EXPECT_EQ(second->Child(0)->Components().size(), tree->Child(0)->Components().size());
  EXPECT_FALSE(first->Shown());
  // The tree is inactive, and so are its clones. OnCreated must not run for them yet.
  EXPECT_EQ(HintView::s_created, 0);

  first->Get<HintView>()->m_delay = 9;
  EXPECT_EQ(Hint()->m_delay, 0.5f);
  // The call in the file targets "#/HintView", which in a clone means the clone's own component.
  // Finish(1) therefore changes the clone and not the loaded tree.
  first->Get<HintView>()->onClosed.Raise();
  EXPECT_EQ(first->Get<HintView>()->m_finished, 1);
  EXPECT_EQ(Hint()->m_finished, 0);
}

TEST_F(ContentTest, ReportsErrorsAndLeavesNoObjects) {
  // Each text becomes Bad.tree, and the fault is a part of the expected message. Messages give the
  // path to the faulty value. Siblings that share a name or have none are told apart by an index
  // from 0, as in #Row[1] or #[1].
  const struct {
    const char* text;
    const char* fault;
  } cases[] = {
      {R"({"parts": [{"type": "HintView", "m_dely": 1}]})", "#/HintView.m_dely: HintView has no such field"},
      {R"({"children": [{"name": "A", "parts": [{"type": "HintView", "m_ranges": [[1], ["x"]]}]}]})",
       R"(#A/HintView.m_ranges[1].from: "x" is not of type Int32)"},
      {R"({"parts": [{"type": "HintView", "m_delay": "1"}]})", R"(#/HintView.m_delay: "1" is not of type Single)"},
      {R"({"parts": [{"type": "HintVew"}]})", R"(there is no class "HintVew")"},
      {R"({"parts": [{"type": "HintSettings"}]})", "HintSettings is not of type Component"},
      {R"({"parts": [{"type": "HintView", "m_title": "#Title/Label"}]})", R"(there is no Label "#Title/Label")"},
      {R"({"parts": [{"type": "HintView", "m_title": "#"}]})", R"(there is no Label "#")"},
      {R"({"parts": [{"type": "HintView", "m_icon": "@Icons/none"}]})", R"(there is no Sprite "@Icons/none")"},
      {R"({"parts": [{"type": "HintView", "m_nodes": ["Nobody"]}]})",
       R"(m_nodes[0]: there is no SceneObject "Nobody")"},
      {R"({"parts": [{"type": "HintView", "m_mood": "Sad"}]})", R"("Sad" is not of type Mood)"},
      {R"({"parts": [{"type": "HintView", "m_reward": {"type": "HintSettings"}}]})",
       "HintSettings is not of type Reward"},
      {R"({"parts": [{"type": "HintView", "onClosed": [{"on": "#/HintView", "call": "Finsh"}]}]})",
       "onClosed[0]: HintView has no method Finsh"},
      {R"({"parts": [{"type": "HintView", "onClosed": [{"on": "#/HintView", "call": "Finish", "with": "x"}]}]})",
       "HintView has no method Finish"},
      {R"({"parts": [{"type": "HintView", "onClosed": [{"on": "#/HintView", "call": "Finish"}]}]})",  // no argument
       "HintView has no method Finish"},
      {R"({"part": []})", "#.part: a scene object has no such member"},
      {R"({"children": 1})", "expected a list"},
      {R"({"children": {"#Body": []}})", "#.children.#Body: there is no such object"},
      {R"({"children": [{"name": "Row"}, {"name": "Row", "tag": "x"}]})", "#Row[1].tag: there is no tag x"},
      {R"({"children": [{}, {"parts": [{"type": "HintView", "m_delay": [1]}]}]})",
       "#[1]/HintView.m_delay: [1] is not of type Single"},
      {R"({"parts": [{"type": "HintView", "onClosed": [{"call": "Finish", "with": 1}]}]})",
       R"(onClosed[0]: the call of Finish has no "on")"},
      {R"({"use": "@Common/None"})", R"(there is no tree "@Common/None")"},
      {R"({"parts": [{"type": "HintView", "style": "@Common/None"}]})", R"(there is no style "@Common/None")"},
      {R"({"children": [{"use": "@Common/CloseButton", "set": {"#Icn/Label.color": 1}}]})",
       "#CloseButton.set.#Icn/Label.color: there is no such field"},
      {R"({"children": [{"use": "@Bad"}]})", "@Bad contains itself"},
      {R"({"name": )", "line 1"},
  };
  for (const auto& [text, fault] : cases) {
    files.Write({{"resources/Bad.tree", text}});
    // Writing a file makes Content forget its assets. The button is loaded again before counting,
    // because cases that reuse it would otherwise appear to leave objects behind.
    Content::Load<SceneObject>("Common/CloseButton");
    const size_t before = logged.Text().size();
    const size_t loaded = Scenes::CountObjects().size();
    EXPECT_FALSE(Content::Load<SceneObject>("Bad")) << text;
    const std::string message = logged.Text().substr(before);
    EXPECT_THAT(message, HasSubstr("Bad.tree: "));
    EXPECT_THAT(message, HasSubstr(fault));
    // A fault must produce a single line, without further errors that merely follow from it.
    EXPECT_EQ(std::ranges::count(message, '\n'), 1) << message;
    // A tree that fails halfway has to remove the objects it has already created.
    EXPECT_EQ(Scenes::CountObjects().size(), loaded) << text;
    EXPECT_TRUE(Scenes::Roots().empty());
  }
}

TEST_F(ContentTest, ReturnsSameObjectForSameAddress) {
  // The two files refer to each other, once by id and once by address. Each must be registered
  // before its references are followed, or loading would not end.
  files.Write({{"resources/Hints.data", R"({"type": "HintSettings", "id": 7, "m_count": 4, "m_next": "@8"})"},
               {"resources/More.data", R"({"type": "HintSettings", "id": 8, "m_next": "@Hints"})"},
               {"resources/Hints.txt", "\xEF\xBB\xBFHello"}});
  const Ref<HintSettings> hints = Content::Load<HintSettings>("Hints");
  ASSERT_TRUE(hints) << logged.Text();
  EXPECT_EQ(hints->TID(), 7);
  // Told once, although the cycle leads back to it while it is being read.
  EXPECT_EQ(hints->m_told, 1);
  EXPECT_EQ(hints->m_next->m_next, hints);
  hints->m_count = 12;
  // The changed count and the request by base class both show that the loaded object is returned
  // again and not read anew.
  EXPECT_EQ(Content::Load<TemplateObject>("Hints"), hints);
  EXPECT_EQ(Content::Load<HintSettings>("Hints")->m_count, 12);
  // Hints.data and Hints.txt share an address, and the requested type decides between them. The
  // byte order mark at the start of the text is removed.
  EXPECT_EQ(Content::Load<TextResource>("Hints")->Text(), "Hello");
  EXPECT_FALSE(Content::Load<Texture>("Hints"));
  // An address that leads out of the folder gives null, even if it comes back to an existing file.
  EXPECT_FALSE(Content::Load<HintSettings>("../content/resources/Hints"));
  EXPECT_EQ(Content::Ids().at(8), "More.data");
  // The null results above are ordinary answers and must not be logged.
  EXPECT_EQ(logged.Text(), "");
}

TEST_F(ContentTest, SkipsUnreadableFilesAndFolders) {
  files.Write({{"resources/Closed/Hints.txt", "1"}, {"resources/Hints.data", R"({"type": "HintSettings"})"}});
  const std::filesystem::path resources = files.folder + "/resources";
  // A link to itself, which cannot be resolved to a file.
  std::filesystem::create_symlink("Loop.txt", resources / "Loop.txt");
  std::filesystem::permissions(resources / "Closed", std::filesystem::perms::none);  // no effect for root
  // Writes no files but makes Content look through the folder again while Closed is unreadable.
  // The permissions are restored right after this, so that the folder can be accessed normally
  // again.
  files.Write({});
  std::filesystem::permissions(resources / "Closed", std::filesystem::perms::owner_all);
  EXPECT_TRUE(Content::Load<HintSettings>("Hints"));
  EXPECT_FALSE(Content::Load<TextResource>("Loop"));
}

TEST_F(ContentTest, IgnoresErrorsOfWaitingFiles) {
  const std::string known = R"({"type": "HintSettings"})";
  // Files listed in waiting.txt may fail to load. Here the class of Early.data does not exist, and
  // the check still passes.
  files.Write({{"waiting.txt", "Early.data\n"},
               {"resources/Early.data", R"({"type": "NotYetWritten"})"},
               {"resources/Known.data", known}});
  EXPECT_TRUE(Content::CheckAll()) << logged.Text();
  // The list must not become outdated: an entry that loads by now and an entry without a file are
  // both reported.
  files.Write({{"waiting.txt", "Early.data\nGone.data\n"}, {"resources/Early.data", known}});
  EXPECT_FALSE(Content::CheckAll());
  EXPECT_EQ(logged.Count("Early.data can be loaded, but is listed in waiting.txt"), 1u);
  EXPECT_EQ(logged.Count("Gone.data is listed in waiting.txt, but does not exist"), 1u);
}

TEST_F(ContentTest, RunsJoinedCheckRules) {
  // A rule returns its faults as texts, and an empty list means that it passed. It runs during
  // CheckAll, so it may be added before the file it loads exists.
  Content::AddCheck([] {
    std::vector<std::string> faults;
    if (Content::Load<HintSettings>("Hints")->m_count > 3) faults.emplace_back("Hints: there are only 3");
    return faults;
  });
  files.Write({{"resources/Hints.data", R"({"type": "HintSettings", "m_count": 3})"}});
  EXPECT_TRUE(Content::CheckAll()) << logged.Text();
  files.Write({{"resources/Hints.data", R"({"type": "HintSettings", "m_count": 4})"}});
  EXPECT_FALSE(Content::CheckAll());
  EXPECT_EQ(logged.Count("there are only 3"), 1u);
}

TEST_F(ContentTest, UnloadsUnreferencedAssets) {
  // A and B refer only to each other, so counting references would keep both forever. C is held by
  // a reference, and D by nothing but its flag.
  files.Write({{"resources/A.data", R"({"type": "HintSettings", "m_next": "@B"})"},
               {"resources/B.data", R"({"type": "HintSettings", "m_next": "@A"})"},
               {"resources/C.data", R"({"type": "HintSettings"})"},
               {"resources/D.data", R"({"type": "HintSettings"})"}});
  const Ref<Label> title = Hint()->m_title;  // a reference to a component keeps the whole tree loaded
  WeakCell icon(Hint()->m_icon.Get());
  WeakCell a(Content::Load<HintSettings>("A").Get());
  const Ref<HintSettings> c = Content::Load<HintSettings>("C");
  WeakCell d(Content::Load<HintSettings>("D").Get());
  Content::Load<HintSettings>("D")->SetFlags(ObjectFlags::NotUnloaded);
  // This asset has no file and could not be loaded again, so unloading has to leave it in place.
  Content::Add("Made", 5, New<HintSettings>());

  // The reference from locking lasts only for this comparison, so that testing an object does not
  // keep it loaded.
  auto isThere = [](const WeakCell& a_cell) { return Ref<Object>::Adopt(a_cell.Lock()) != nullptr; };
  const Ref<Operation> done = Content::UnloadUnused();
  // Unloading does not happen within the call but in the following frames.
  EXPECT_FALSE(done->Done());
  TestClock::Frames(2);
  EXPECT_TRUE(done->Done());
  EXPECT_TRUE(title && c && isThere(icon) && isThere(d));
  EXPECT_TRUE(Hint()->m_icon->Picture());
  EXPECT_FALSE(isThere(a));
  EXPECT_TRUE(Content::Load<HintSettings>("Made"));
  // An unloaded asset is read again from its file on the next request.
  EXPECT_TRUE(Content::Load<HintSettings>("A"));
}

TEST_F(ContentTest, UnloadsAssetsOfUnloadedScreens) {
  // Nothing holds the tree, so the chain from tree to icon to texture has to be released down to
  // its end.
  WeakCell texture(Hint()->m_icon->Picture().Get());
  Content::UnloadUnused();
  TestClock::Frames(3);
  EXPECT_FALSE(Ref<Object>::Adopt(texture.Lock()));

  const Ref<HintView> again = Hint();
  Content::Unload(&again->Owner());
  // Explicit unloading destroys the tree although a reference is held, and that reference then
  // tests as false. The next request loads a new tree.
  EXPECT_FALSE(again);
  EXPECT_TRUE(Hint());
}

TEST_F(ContentTest, LoadsLaterInNextFrame) {
  const Ref<Operation> hint = Content::LoadLater<HintView>("Common/Hint");
  // The address exists, but not as a texture. The operation still finishes and has a null result.
  const Ref<Operation> none = Content::LoadLater<Texture>("Common/Hint");
  EXPECT_FALSE(hint->Done());
  TestClock::Frames(1);
  EXPECT_EQ(hint->ResultAs<HintView>(), Hint());
  EXPECT_TRUE(none->Done() && !none->Result());
}

TEST_F(ContentTest, CreatesNewObjectsForEachSceneLoad) {
  // The title refers to another root of the scene, and one that stands later in the list. Paths in
  // a scene therefore start at the list of roots.
  files.Write({{"scenes/Town.scene", R"([{"name": "Hud", "parts": [{"type": "HintView", "m_title": "#Bar/Label"}]},
                                         {"name": "Bar", "parts": [{"type": "Label"}]}])"}});
  for (int i = 0; i < 2; ++i) {
    Scenes::Load("Town");
    TestClock::Frames(1);
    // Still two after the second pass, so loading a scene replaces the objects of the previous
    // one. The growing count below shows that they are created anew each time.
    ASSERT_EQ(Scenes::Roots().size(), 2u) << logged.Text();
    EXPECT_EQ(Scenes::Find("Hud")->Get<HintView>()->m_title, Scenes::Find("Bar")->Get<Label>());
    EXPECT_EQ(HintView::s_created, i + 1);
  }
}

}  // namespace

// Stands outside the unnamed namespace because it belongs to the specialization declared near the
// top.
QORV_DESCRIBE_ENUM(Mood) {
  QORV_MEMBERS(Mood, Calm, Loud, Busy);
}

}  // namespace qorv
