/*
 * Pins down how JSON text becomes trees and typed objects, and how both are written back. Most
 * tests compare whole texts, so the order of members, the form of numbers and the place of the
 * "__type" wrapper are checked too. The structs in the unnamed namespace describe their fields to
 * the engine and serve as targets for typed reading. The last two tests feed large, deeply nested
 * or randomly changed texts and look only at general properties: bounded time, no exceptions, and
 * output that stays the same when it is read and written again.
 */
#include "utils/JsonConvert.h"

#include <gmock/gmock.h>

#include <chrono>
#include <random>

#include "engine/Logged.h"
#include "engine/core/Curve.h"

using testing::ElementsAre;

// The values have a gap, so a position among the names can't pass for the value: Gold must be
// written as 3, not as 1.
ENUM(Metal, Tin = 0, Gold = 3)

namespace {

struct Offer {
    static void Describe(Class<Offer>& c) {
        c.Field("name", &Offer::name);
        c.Field("price", &Offer::price);
        c.Field("id", &Offer::id);
        c.Field("metal", &Offer::metal);
        c.Field("until", &Offer::until);
        c.Field("note", &Offer::note);
    }
    std::string name = "none";
    int price = 7;
    // Needs 64 bits: the test reads 9007199254740993, which is 2^53 + 1 and would be rounded on
    // its way through a double.
    std::int64_t id = 0;
    Metal metal = Metal::Tin;
    DateTime until;
    // Without a value, the member is left out of the written object instead of appearing as null.
    std::optional<std::string> note;
};

// Puts a date one level down, so that Calendar has dates both in a nested object and in the
// objects of a list.
struct Day {
    RECORD(Day, date)
    DateTime date;
};
struct Calendar {
    RECORD(Calendar, today, others)
    Day today;
    std::vector<Day> others;
};

}  // namespace

TEST(JsonConvert, ReadsMalformedJsonAsFarAsPossible) {
    // Pairs of a text and the tree expected from it. A repeated key takes its last value, as "a"
    // does in the first case; the invalid keys \xfe and \xff both become U+FFFD, so they are one
    // key as well and only the 2 remains. In these untyped trees 3000000000 and 1e5 become 0,
    // while -2147483648, the lowest 32-bit integer, is kept and 1.5e3 becomes 1500.0.
    const std::pair<std::string, const char*> cases[] = {
        {R"( {"a" : "x", "b":[1,2.5,"x",true,null], "a":2} )", R"({"a":2,"b":[1,2.5,"x",true,null]})"},
        {R"({1:"one" 2:"two"})", R"({"1":"one","2":"two"})"},
        {R"("\"\\\/\b\f\n\r\t\u00e9\q\ud83d\ude00")", "\"\\\"\\\\/\\b\\f\\n\\r\\t\u00e9\U0001F600\""},
        {R"(["\ud83d", "\ude00x", "\u12", "\ud83d\u0041"])",
         "[\"\uFFFD\",\"\uFFFDx\",\"\uFFFD12\",\"\uFFFDA\"]"},
        {"[1e5, 3000000000, -2147483648, 1.5e3, 1-2, -, -inf, -.5]", "[0,0,-2147483648,1500.0,0,0,0,-0.5]"},
        {R"({"__type":"DateTime","iso":"2026-05-01T12:00:00Z"})", R"("2026-05-01T12:00:00Z")"},
        // Malformed texts give null, or what was read before the mistake.
        {"", "null"},
        {"[:", "null"},
        {"[1,2", "null"},
        {"[1}2]", "[1,null,2]"},
        {"{\"a\":1", "null"},
        {"{\"a\"::1}", "null"},
        {"{\"a\":}", "null"},
        {"{{}:1}", "null"},
        {"{\"a\":nothing,\"b\":1}", R"({"a":null,"b":1})"},
        {"\"open", "\"open\""},
        {"\"open\\", "\"open\""},
        {"\"\\u", "\"\uFFFD\""},
        {"nothing", "null"},
        // Invalid UTF-8 is replaced, as it couldn't be written again.
        {"\"a\xff\xc3\xa9\xc3\"", "\"a\uFFFD\u00e9\uFFFD\""},
        {"\"\xed\xa0\x80\xc0\x80\\\xc3\xa9\"", "\"\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\""},
        {"{\"\xfe\":1,\"\xff\":2}", "{\"\uFFFD\":2}"},
    };
    // Comparing texts instead of trees also tells 1500 from 1500.0, which are equal as JSON
    // numbers.
    for (const auto& [text, tree] : cases)
        EXPECT_EQ(WriteJson(JsonConvert::DeserializeObject(text)), tree) << text;
}

// A value that doesn't fit leaves the field as it was: 2.5 is no int, so price keeps its default
// of 7. The unknown member "stock" is skipped with all that is nested in it, and neither case logs
// a message.
TEST(JsonConvert, FillsTypesWithWhatFits) {
    Logged log;
    auto offer = JsonConvert::DeserializeObject<Offer>(
        R"({"name":"Boomerang","price":2.5,"id":9007199254740993,"metal":"Gold","stock":{"a":[1]},
            "until":{"__type":"DateTime","iso":"2026-05-01T12:00:00Z"},"note":null})");
    ASSERT_TRUE(offer);
    EXPECT_EQ(offer->name, "Boomerang");
    EXPECT_EQ(offer->price, 7);
    EXPECT_EQ(offer->id, 9007199254740993);
    EXPECT_EQ(offer->metal, Metal::Gold);
    EXPECT_EQ(offer->until, DateTime(2026, 5, 1, 12));
    EXPECT_THAT(log.messages, ElementsAre());

    EXPECT_EQ(JsonConvert::DeserializeObject<std::vector<int>>("[1,2,3]"), (std::vector{1, 2, 3}));
    using Map = Dictionary<int, std::string>;
    // The key "x" can't become an int, so its entry is dropped while the other two are kept.
    EXPECT_EQ(JsonConvert::DeserializeObject<Map>(R"({"2":"b","1":"a","x":"c"})"), (Map{{2, "b"}, {1, "a"}}));
    // A text that breaks off gives no object at all, rather than one full of defaults.
    EXPECT_FALSE(JsonConvert::DeserializeObject<Offer>("{\"name\":"));
}

TEST(JsonConvert, WritesCompactAscii) {
    Offer offer;
    offer.name = "caf\u00e9\n\"/\x7f";
    offer.metal = Metal::Gold;
    offer.until = DateTime(2026, 5, 1, 12, 0, 0, DateTime::Kind::Universal);
    EXPECT_EQ(JsonConvert::SerializeObject(offer),
              R"({"name":"caf\u00e9\n\"/\u007f","price":7,"id":0,"metal":3,)"
              R"("until":{"__type":"DateTime","iso":"2026-05-01T12:00:00Z"}})");
    // A float is written with the digits that it needs itself, not those of its value as a double,
    // which would begin with 0.10000000149.
    EXPECT_EQ(JsonConvert::SerializeObject(std::vector{0.1f, 1.0f, -2.5f}), "[0.1,1,-2.5]");
    // The order of insertion must survive; sorted keys would put "a" first.
    EXPECT_EQ(JsonConvert::SerializeObject(Dictionary<std::string, std::string>{{"b", "2"}, {"a", "1"}}),
              R"({"b":"2","a":"1"})");
    EXPECT_EQ(JsonConvert::SerializeObject(Json{{"a", {1, nullptr, true}}, {"b", Json::array()}}),
              R"({"a":[1,null,true],"b":[]})");
}

TEST(JsonConvert, LeavesOutMissingValuesAtAnyDepth) {
    EXPECT_EQ(JsonConvert::SerializeObject(std::vector{Offer()}).find("null"), std::string::npos);
    // Within a list a missing element stays as null, since leaving it out would move the later
    // elements and change the length.
    EXPECT_EQ(JsonConvert::SerializeObject(std::vector<std::optional<int>>{1, std::nullopt}), "[1,null]");
}

TEST(JsonConvert, DatesHaveTheSameFormatAtAnyDepth) {
    const DateTime date(2026, 5, 1, 12, 0, 0, DateTime::Kind::Universal);
    // The first form is the one written now, with a wrapper and whole seconds; the second is a
    // bare text with seven decimals, which must still give the same date.
    const std::string day = R"({"date":{"__type":"DateTime","iso":"2026-05-01T12:00:00Z"}})",
                      before = R"({"date":"2026-05-01T12:00:00.0000000Z"})";
    EXPECT_EQ(JsonConvert::SerializeObject(Calendar{{date}, {{date}}}),
              R"({"today":)" + day + R"(,"others":[)" + day + "]}");
    EXPECT_EQ(JsonConvert::SerializeObject(std::vector{date}),
              R"([{"__type":"DateTime","iso":"2026-05-01T12:00:00Z"}])");
    for (const std::string& form : {day, before}) {  // older texts contain the second form
        const auto read =
            JsonConvert::DeserializeObject<Calendar>(R"({"today":)" + form + R"(,"others":[)" + form + "]}");
        // Stops the test here on failure, as the next lines dereference read and use others[0].
        ASSERT_TRUE(read && read->others.size() == 1);
        EXPECT_EQ(read->today.date, date);
        EXPECT_EQ(read->others[0].date, date);
    }
    // Written through its class alone, the date is a bare ISO text, so the wrapper comes from
    // JsonConvert. The temporary pointer lives until the whole expression is evaluated, long
    // enough for Write.
    EXPECT_EQ(ClassOf<Day>().Write(std::make_unique<Day>(Day{date}).get())["date"], date.ToIso());
}

TEST(JsonConvert, WritesCurvesWithNamedFields) {
    const std::string form =
        R"([{"__type":"AnimationCurve","keys":[)"
        R"({"inTangent":0,"outTangent":2,"inWeight":0,"outWeight":0,"weightedMode":0,"time":0,"value":1},)"
        R"({"inTangent":-1,"outTangent":0,"inWeight":0,"outWeight":0,"weightedMode":0,"time":2,"value":5}]}])";
    // Each key is given as time, value, inTangent and outTangent: {2, 5, -1, 0} is the second
    // object above.
    const Curve curve({{0, 1, 0, 2}, {2, 5, -1, 0}});
    EXPECT_EQ(JsonConvert::SerializeObject(std::vector{curve}), form);
    const auto read = JsonConvert::DeserializeObject<std::vector<Curve>>(form);
    ASSERT_TRUE(read && read->size() == 1);
    // A time between the keys is compared, where the tangents matter as well as the two values.
    EXPECT_EQ(read->front().At(0.7f), curve.At(0.7f));
    EXPECT_EQ(Value<Curve>::Write(curve), ParseJson("[[0, 1, 0, 2], [2, 5, -1, 0]]"));
}

// Texts from the network can be as large as a megabyte, and malicious.
TEST(JsonConvert, SurvivesMaliciousTexts) {
    auto repeated = [](std::string_view part, int times) {
        std::string text;
        while (times--) text += part;
        return text;
    };
    // Comparing each new key with all earlier ones would take about 5 billion comparisons for
    // these members, which the time limit below is meant to reveal.
    std::string manyMembers = "{";
    for (int i = 0; i < 100'000; ++i) manyMembers += "\"" + ToText(i) + "\":1,";
    const auto start = std::chrono::steady_clock::now();
    EXPECT_EQ(JsonConvert::ReadTree(manyMembers + "}").size(), 100'000u);
    // Each part is repeated 131072 times, up to 786432 bytes. A reader that calls itself for each
    // level would run out of stack on the nested ones.
    for (const char* part : {"[", "{\"a\":", "[{\"a\":", "{", "\"\\", "[:", "-", "{\"a\""})
        EXPECT_TRUE(JsonConvert::ReadTree(repeated(part, 1 << 17)).size() < 2) << part;
    // A limit on the depth must still let 200 properly closed levels through.
    EXPECT_TRUE(JsonConvert::ReadTree(repeated("[", 200) + repeated("]", 200)).is_array());
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
}

// Reads valid texts with random changes. To test for longer:
//     KESTREV_FUZZ_SECONDS=300 build/framework-tests --gtest_filter='*Changed*'
TEST(JsonConvert, ReadsRandomlyChangedTextsConsistently) {
    const char* fuzzSeconds = std::getenv("KESTREV_FUZZ_SECONDS");
    // Without the variable, the text is empty and the limit is 0.3 seconds.
    const std::chrono::duration<double> limit(ParseNumber(fuzzSeconds ? fuzzSeconds : "", 0.3));
    const std::string parts[] = {"{",
                                 "}",
                                 "[",
                                 "]",
                                 ":",
                                 ",",
                                 "\"",
                                 "\\",
                                 "\\u",
                                 "null",
                                 "1e5",
                                 "-0",
                                 "true",
                                 "\\ud83d",
                                 "\\ude00",
                                 "{\"a\":1}",
                                 "[1,2.5]",
                                 " ",
                                 "\xff",
                                 "\n",
                                 "1.5",
                                 "-",
                                 "0x",
                                 "\"a\":",
                                 "__type",
                                 "DateTime",
                                 "iso",
                                 "\"iso\":\"2026-05-01\"",
                                 "99999999999999999999",
                                 "1e999"};
    std::vector<std::string> texts = {
        R"({"a":"x","b":[1,2.5,"x",true,null],"c":{"d":{}}})",
        R"({"__type":"DateTime","iso":"2026-05-01T12:00:00Z"})",
        R"({"name":"Boomerang","price":2,"id":9007199254740993,"metal":"Gold","until":"2026-05-01T12:00:00Z"})",
    };
    // The fixed seed gives ordinary runs the same sequence of changes; only a longer run asked for
    // by the variable explores new ones.
    std::mt19937 random(fuzzSeconds ? std::random_device()() : 1);
    // end must not be 0, as it is a divisor; callers add 1 where a text may be empty.
    auto below = [&](std::size_t end) { return std::size_t(random() % end); };
    const auto start = std::chrono::steady_clock::now();
    while (std::chrono::steady_clock::now() - start < limit) {
        std::string text = texts[below(texts.size())];
        for (std::size_t changes = below(6) + 1; changes--;) {
            // at may equal the size, for changes at the very end, and at + length doesn't pass it:
            // with 10 characters and at = 7, length is 0 to 3.
            const std::size_t at = below(text.size() + 1), length = below(text.size() - at + 1);
            switch (random() % 5) {
                case 0:
                    text.insert(at, parts[below(std::size(parts))]);
                    break;
                case 1:
                    text.erase(at, std::min<std::size_t>(length, 8));
                    break;
                case 2:
                    text.insert(at, text.substr(at, length));
                    break;
                case 3:
                    text.replace(at, length, texts[below(texts.size())]);
                    break;
                case 4:
                    text.insert(at, 1, char(random()));
                    break;
            }
        }
        // Copied and inserted pieces make texts grow from round to round; the limit keeps single
        // rounds short.
        text.resize(std::min<std::size_t>(text.size(), 4000));

        const Json tree = JsonConvert::ReadTree(text);
        const std::string written = JsonConvert::WriteTree(tree);
        // The first reading may repair the text, so the comparison starts from what was written:
        // reading and writing that again must change nothing.
        ASSERT_EQ(JsonConvert::WriteTree(JsonConvert::ReadTree(written)), written)
            << testing::PrintToString(text);
        // With false as the last argument, a syntax error gives a discarded value instead of an
        // exception.
        const Json strict = Json::parse(text, nullptr, false);
        // Where the plain parser accepts the text, both must agree. Texts with "__type" are
        // excepted, since a date's wrapper is an ordinary object to that parser.
        if (!strict.is_discarded() && text.find("__type") == text.npos) {
            ASSERT_EQ(tree, strict) << testing::PrintToString(text);
        }
        ASSERT_NO_THROW(JsonConvert::DeserializeObject<Offer>(text)) << testing::PrintToString(text);
        ASSERT_NO_THROW(JsonConvert::DeserializeObject(text)) << testing::PrintToString(text);
        // Changed texts become the start of later rounds, so changes add up. Once there are 300, a
        // random place from 3 to 299 is replaced, which keeps the three valid texts at the front.
        if (texts.size() < 300)
            texts.push_back(text);
        else
            texts[3 + below(297)] = text;
    }
}
