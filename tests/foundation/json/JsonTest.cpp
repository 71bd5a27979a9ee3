#include "foundation/json/Json.h"

#include <gmock/gmock.h>

#include <cmath>

#include "foundation/json/JsonTokens.h"

namespace qorv {
namespace {

using testing::HasSubstr;

TEST(Json, PreservesTextThroughParseAndWrite) {
  for (const std::string text : {
           R"({"a":5,"b":5.0})",
           R"([9223372036854775807,-9223372036854775808,0.1,1e300,-0.0])",
           R"({"z":null,"a":[true,false,[],{}],"text":"\"\\\n\u0001ü€😀/","d":"/Date(12)/"})",
           R"("only a text")",
       }) {
    EXPECT_EQ(Json::Parse(text).ToText(), text);
    EXPECT_EQ(Json::Parse(Json::Parse(text).ToText(JsonLayout::Indented)).ToText(), text);
  }
}

TEST(Json, KeepsLastValueOfDuplicateNames) {
  EXPECT_EQ(Json::Parse(R"({"a":1,"b":2,"a":3,"c":4,"a":5})").ToText(), R"({"a":5,"b":2,"c":4})");
}

TEST(Json, ReportsLineAndColumnOfErrors) {
  struct Case {
    std::string text;
    int line, column;
  };
  const std::string deep(JsonTokens::c_maxDepth, '[');
  for (const Case& fault : {
           Case{"", 1, 1},
           Case{"{\n  \"ü\": x}", 2, 8},
           Case{"[1,\n2\n3]", 3, 1},
           Case{"[1,]", 1, 4},
           Case{"{\"a\":1,}", 1, 8},
           Case{"{\"a\" 1}", 1, 6},
           Case{"{\"a\":", 1, 6},
           Case{"{\"a\":1", 1, 7},
           Case{"[}", 1, 2},
           Case{"1 2", 1, 3},
           Case{"[0, 18446744073709551616]", 1, 5},
           Case{"[0, -9223372036854775809]", 1, 5},
           Case{"123456789012345678901234567890", 1, 1},
           Case{"[1e999]", 1, 2},
           Case{"[" + std::string(60, '1') + "e250]", 1, 2},
           Case{R"({"Obj":NaNe1})", 1, 11},
           Case{R"({"Obj":Infe5})", 1, 11},
           Case{"[NaN.5]", 1, 5},
           Case{"[1.]", 1, 2},
           Case{"[-]", 1, 2},
           Case{"[01]", 1, 3},
           Case{"\"open", 1, 6},
           Case{deep + "[", 1, 257},
       }) {
    try {
      Json::Parse(fault.text);
      ADD_FAILURE() << "was read: " << fault.text;
    } catch (const JsonError& error) {
      EXPECT_EQ(error.Line(), fault.line) << fault.text << ": " << error.what();
      EXPECT_EQ(error.Column(), fault.column) << fault.text << ": " << error.what();
      EXPECT_THAT(error.what(), HasSubstr("(line "));
    }
  }
  EXPECT_NO_THROW(Json::Parse(deep + std::string(deep.size(), ']')));
}

TEST(Json, PreservesValuesOfNumbers) {
  const std::string zeros(400, '0');
  const struct {
    std::string text;
    double value;
  } cases[] = {{"0.000000000000000000000001e-325", 0},
               {"0E-28", 0},
               {"0.00000000000000000000000000", 0},
               {"0." + zeros + "1", 0},
               {"0." + zeros + "1e401", 1},
               {"1" + zeros + "e-400", 1},
               {"-1e-400", -0.0},
               {"1e-99999999999999999999", 0},
               {"-Infinity", -HUGE_VAL},
               {"1.7976931348623157e308", 1.7976931348623157e308},
               {"0.30000000000000004", 0.1 + 0.2}};
  for (const auto& [text, value] : cases) {
    const std::optional<double> read = Json::Parse(text).AsNumber();
    EXPECT_EQ(read, value) << text;
    EXPECT_EQ(std::signbit(*read), std::signbit(value)) << text;
  }
  EXPECT_EQ(Json::Parse(Json(1.7976931348623157e308).ToText()), Json(1.7976931348623157e308));

  EXPECT_EQ(Json(UINT64_MAX).ToText(), "18446744073709551615");
  EXPECT_EQ(Json::Parse("18446744073709551615"), Json(UINT64_MAX));
  EXPECT_EQ(Json(UINT64_MAX).AsInt64(), std::nullopt);
  const Json money = Json::Parse("[12345678901234567.89]");
  EXPECT_EQ(money.ToText(), "[12345678901234567.89]");
  EXPECT_EQ(money[0].AsNumber(), 12345678901234567.89);
}

TEST(Json, RejectsWritingWhatCannotBeParsed) {
  Json deep;
  for (size_t i = 0; i < JsonTokens::c_maxDepth; ++i) deep = Json::Array({std::move(deep)});
  EXPECT_EQ(Json::Parse(deep.ToText()), deep);
  EXPECT_THROW(Json::Array({std::move(deep)}).ToText(), JsonError);
}

TEST(Json, ReplacesUnpairedSurrogates) {
  EXPECT_EQ(Json::Parse(R"(["\ud83d\ude00 \\ud83d","cut \ud83d","\ude00","\ud83dx\ud83d\ud83d\ude00"])").ToText(),
            "[\"😀 \\\\ud83d\",\"cut \uFFFD\",\"\uFFFD\",\"\uFFFDx\uFFFD😀\"]");
  EXPECT_EQ(Json::Parse(R"("\ude00한")"), Json("\uFFFD한"));
  EXPECT_THROW(Json::Parse(R"("\ud8")"), JsonError);
}

TEST(Json, ConvertsBetweenKinds) {
  const Json json = Json::Parse(R"({"whole":5,"half":2.5,"text":"7","true":true,"null":null,"list":[1],"word":"x"})");
  EXPECT_EQ(json["whole"].AsText(), "5");
  EXPECT_EQ(json["half"].AsText(), "2.5");
  EXPECT_EQ(json["list"].AsText(), "[1]");
  EXPECT_EQ(json["text"].AsInt(), 7);
  EXPECT_EQ(json["half"].AsInt(), 2);
  EXPECT_EQ(json["text"].AsNumber(), 7.0);
  EXPECT_EQ(json["true"].AsInt64(), 1);
  EXPECT_EQ(json["word"].AsNumber(), std::nullopt);
  EXPECT_EQ(json["null"].AsText(), std::nullopt);
  EXPECT_EQ(json["missing"]["deeper"][3].AsInt(), std::nullopt);
  EXPECT_NE(json.Find("null"), nullptr);
  EXPECT_EQ(json.Find("missing"), nullptr);
  EXPECT_EQ(Json(int64_t{1} << 40).AsInt(), std::nullopt);
}

TEST(Json, BuildsAndChangesDocuments) {
  Json json = Json::Object({{"id", 7}, {"share", 0.1F}, {"tags", Json::Array({"a", nullptr})}});
  json.Set("id", 8);
  json.Set("new", Json()).Add(true);
  json.Remove("share");
  EXPECT_EQ(json.ToText(), R"({"id":8,"tags":["a",null],"new":[true]})");
  EXPECT_EQ(Json(0.1F).ToText(), "0.1");
  EXPECT_EQ(Json(std::nan("")).ToText(), R"("NaN")");
  EXPECT_THROW(json.Add(1), JsonError);
}

TEST(JsonTokens, DistinguishesKindsOfTokens) {
  JsonTokens tokens(R"({"a":5,"b":[5.0,NaN,-Infinity,"x","/Date(-12)/","2026-03-07T18:00:00",true,null]})");
  using enum JsonToken;
  std::vector<JsonToken> kinds;
  while (tokens.Next()) kinds.push_back(tokens.Kind());
  EXPECT_THAT(kinds, testing::ElementsAre(StartObject, Name, Integer, Name, StartArray, Double, Double, Double, Text,
                                          Date, Text, Bool, Null, EndArray, EndObject));

  JsonTokens whole("5");
  whole.Next();
  EXPECT_EQ(whole.Integer(), 5);
  EXPECT_THROW(whole.Double(), JsonError);
  EXPECT_THROW(whole.Text(), JsonError);
  JsonTokens date(R"("/Date(1772906400000)/")");
  date.Next();
  EXPECT_EQ(date.DateMs(), 1772906400000);
  EXPECT_THROW(date.Text(), JsonError);
}

TEST(JsonTokens, SkipsWholeValues) {
  JsonTokens tokens(R"({"a":[[1],{"b":2}],"c":3,"d":{"e":{}}})");
  tokens.Next();
  tokens.Next();
  tokens.Skip();
  EXPECT_EQ(tokens.Kind(), JsonToken::EndArray);
  tokens.Next();
  EXPECT_EQ(tokens.Name(), "c");
  tokens.Skip();
  EXPECT_EQ(tokens.Integer(), 3);
  tokens.Skip();
  tokens.Next();
  tokens.Next();
  tokens.Skip();
  EXPECT_EQ(tokens.Kind(), JsonToken::EndObject);
  EXPECT_TRUE(tokens.Next());
  EXPECT_FALSE(tokens.Next());
}

}  // namespace
}  // namespace qorv
