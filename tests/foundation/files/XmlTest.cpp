#include "foundation/files/Xml.h"

#include <gtest/gtest.h>

#include <vector>

namespace qorv {
namespace {

TEST(Xml, ReadsATree) {
  XmlDocument document;
  EXPECT_EQ(document.Read(R"(<?xml version="1.0"?>
    <Configurations>
      <!-- first -->
      <Event event_type="a&amp;b"><Field name="x" /></Event>
      <Note>1 &lt; <b>2</b><![CDATA[ & 3]]></Note>
      <Empty></Empty>
    </Configurations>)"),
            "");
  XmlNode top = document.Root().Child("Configurations");
  ASSERT_TRUE(top);
  std::vector<std::string> names;
  for (XmlNode child : top) names.push_back(child.IsComment() ? std::string(child.Value()) : std::string(child.Name()));
  EXPECT_EQ(names, (std::vector<std::string>{" first ", "Event", "Note", "Empty"}));
  EXPECT_EQ(top.Child("Event").Attribute("event_type"), "a&b");
  EXPECT_EQ(top.Child("Event").Attribute("name"), std::nullopt);
  EXPECT_EQ(top.Child("Note").InnerText(), "1 < 2 & 3");
  EXPECT_FALSE(top.Child("Empty").FirstChild());
  EXPECT_FALSE(top.Child("Nothing").Child("below"));
}

TEST(Xml, KeepsNodesBeforeASyntaxError) {
  XmlDocument document;
  EXPECT_NE(document.Read("<a><b>1</b><c>2</a>"), "");
  EXPECT_EQ(document.Root().Child("a").Child("b").InnerText(), "1");
  EXPECT_NE(document.Read("no markup"), "");
  EXPECT_NE(document.Read(""), "");
}

TEST(Xml, IgnoresExternalEntities) {
  XmlDocument document;
  document.Read(R"(<!DOCTYPE a [<!ENTITY x SYSTEM "file:///etc/hostname"><!ENTITY y "long">]><a>&x;&y;</a>)");
  EXPECT_EQ(document.Root().Child("a").InnerText(), "&x;&y;");
}

TEST(Xml, WritesIndentedTextThatReadsBack) {
  XmlDocument document;
  XmlNode list = document.Root().AddElement("Objects").AddElement("Class");
  list.SetAttribute("Name", "class List<int>");
  list.AddElement("items").AddText("ü & <b>\n\"x\" ");
  list.AddElement("none");
  std::string text = document.ToText();
  EXPECT_EQ(text,
            "<Objects>\n  <Class Name=\"class List&lt;int>\">\n    <items>ü &amp; &lt;b&gt;\n\"x\" </items>\n"
            "    <none />\n  </Class>\n</Objects>\n");
  XmlDocument copy;
  EXPECT_EQ(copy.Read(text), "");
  EXPECT_EQ(copy.Root().Child("Objects").Child("Class").Child("items").InnerText(), "ü & <b>\n\"x\" ");
  EXPECT_EQ(copy.ToText(), text);
}

TEST(Xml, PreservesAllTextsOrRejectsThem) {
  for (const std::string text : {" ", "\n", "\r\n\t ", "a\rb", "a\r\n", " a ", "&#13;<]]>\"'", ""}) {
    XmlDocument document;
    XmlNode element = document.Root().AddElement("a");
    element.SetAttribute("b", text);
    element.AddElement("c").AddText(text);
    XmlDocument copy;
    EXPECT_EQ(copy.Read(document.ToText()), "");
    EXPECT_EQ(copy.Root().Child("a").Attribute("b"), text);
    EXPECT_EQ(copy.Root().Child("a").Child("c").InnerText(), text);
  }
  XmlDocument document;
  EXPECT_THROW(document.Root().AddElement("a").AddText(std::string("a\0b", 3)), std::invalid_argument);
  EXPECT_THROW(document.Root().Child("a").SetAttribute("b", "\x1b"), std::invalid_argument);
}

}  // namespace
}  // namespace qorv
