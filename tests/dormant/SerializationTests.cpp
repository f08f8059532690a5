/*
 * Checks that tables, loose values and differences between objects keep their content on the way
 * through JSON. ReadFrom turns text into a value and fails the test if the reader complains, while
 * the Write functions give the stored form for comparison. Problems found outside the reader go to
 * the error log, which the tests empty with TakeErrors. The three kinds of dictionary treat
 * duplicate keys and surplus entries differently, so one can't simply stand in for another.
 */
#include "dormant/SerializableDictionary.h"
#include "dormant/SerializedValue.h"
#include "engine/SceneTest.h"

namespace {

template <class T>
T ReadFrom(const std::string& json) {
    T value;
    Reader reader("test");
    Value<T>::Read(value, ParseJson(json), reader);
    EXPECT_EQ(reader.Complaints(), 0);
    return value;
}

struct Tuning : SettingsAsset {
    static void Describe(Class<Tuning>& c) {
        c.Extends<SettingsAsset>();
        c.Field("speed", &Tuning::speed);
        c.Field("title", &Tuning::title);
        c.Field("secret", &Tuning::secret);
    }
    float speed = 1;
    std::string title = "axe";
    int secret = 0;
};

REGISTER(Tuning)

using SerializationTest = SceneTest;

}  // namespace

TEST_F(SerializationTest, TablesReadTheirStoredForms) {
    using Numbers = LoomSerializedDictionary<std::string, int>;
    // The second A replaces the value 1 with 3 but keeps the first place, and C is dropped because
    // it has no value.
    auto numbers = ReadFrom<Numbers>(R"({"keyData": ["A", "B", "A", "C"], "valueData": [1, 2, 3]})");
    EXPECT_EQ(numbers, (Numbers{{"A", 3}, {"B", 2}}));
    EXPECT_EQ(WriteJson(Value<Numbers>::Write(numbers)), R"({"keyData":["A","B"],"valueData":[3,2]})");
    // A plain JSON object is accepted as well and gives the same table.
    EXPECT_EQ(ReadFrom<Numbers>(R"({"A": 3, "B": 2})"), numbers);

    using Plain = Modules::General::SerializableDictionary<std::string, int>;
    auto plain = ReadFrom<Plain>(R"({"keysList": ["a", "b"], "valuesList": [1, 2, 3]})");
    plain.Add("c", 9);
    EXPECT_EQ(plain.Item("c"), 9);
    EXPECT_EQ(plain.Item("d", 7), 7);
    EXPECT_THROW(plain.Add("a", 1), std::invalid_argument);
    // Written out are the lists as they were read: the surplus 3 is still there, and the "c" added
    // at run time is not.
    EXPECT_EQ(WriteJson(Value<Plain>::Write(plain)), R"({"keysList":["a","b"],"valuesList":[1,2,3]})");

    auto pairs = ReadFrom<SerializableDictionary<std::string, int>>(
        R"({"pairData": [{"pairKey": "a", "pairValue": 1}, {"pairKey": "b", "pairValue": 2},
                         {"pairKey": "a", "pairValue": 3}]})");
    int index;
    // Duplicates stay in the list, so the count is 3, while a lookup finds the last one: "a" gives
    // 3 at index 2.
    EXPECT_EQ(pairs.Count(), 3);
    EXPECT_EQ(*pairs.TryGetValue("a"), 3);
    EXPECT_TRUE(pairs.TryGetIndexOfKey("a", index));
    EXPECT_EQ(index, 2);
    EXPECT_FALSE(pairs.TryGetIndexOfKey("c", index));
    // The reader itself had no complaints, or ReadFrom would have failed; the duplicate goes to
    // the error log.
    EXPECT_EQ(TakeErrors().size(), 1u);  // for the duplicate key
}

TEST_F(SerializationTest, ListsOfObjectsAreStoredAsRecords) {
    using Places = LoomSerializedSceneObjectListValueDictionary<std::string>;
    Ref<SceneObject> x = Scene::Create("x"), y = Scene::Create("y");
    // Each object becomes a record of its own with the key repeated. L has an empty list and so no
    // record, which means that the key is lost when stored.
    const Json stored = Value<Places>::Write(Places{{"K", {x, y}}, {"L", {}}});
    EXPECT_EQ(WriteJson(stored), R"({"keyDataStorage":[{"Key":"K","Value":"x"},{"Key":"K","Value":"y"}]})");
}

TEST_F(SerializationTest, LooseValuesKeepTheirType) {
    using namespace Serialization;
    SerializedValue value(0.5f, "speed");
    EXPECT_EQ(value.Type(), SerializedType::Float);
    EXPECT_EQ(std::get<float>(value.Value()), 0.5f);
    // The type is fixed by the first value. An int is not converted to float but refused.
    EXPECT_THROW(value.SetValue(3), std::bad_variant_access);
    EXPECT_EQ(SerializedValue(SerializedType::Gradient, "").Value().index(), 0u);

    JSONSerializedValue five;
    five.SetValue(5);
    auto read = ReadFrom<JSONSerializedValue>(WriteJson(Value<JSONSerializedValue>::Write(five)));
    EXPECT_EQ(read.Type(), "int");
    EXPECT_EQ(read.Value<int>(), 5);
    // Asking for the wrong type gives an empty result here, unlike SerializedValue, which throws.
    EXPECT_FALSE(read.Value<std::string>());
}

TEST_F(SerializationTest, DifferencesOfObjectsCanBeAppliedToOthers) {
    Tuning original, changed, other;
    changed.speed = 2.5f;
    changed.secret = 4;
    // Speed and secret both differ, but the filter leaves out secret, and the title is equal in
    // both. That leaves one difference.
    auto differences = SerializeUtility::DiffFields(
        original, changed, [](const FieldInfo& field) { return field.name != "secret"; });
    ASSERT_EQ(differences.size(), 1u);
    EXPECT_EQ(differences[0].jsonValue, "2.5");
    differences.push_back({"no such field", "1"});
    for (const auto& difference : differences) difference.ApplyValue(&other);
    EXPECT_EQ(other.speed, 2.5f);
    EXPECT_EQ(other.secret, 0);
    // The text doesn't fit a float field, so the speed keeps its value.
    Serialization::SerializedField{"speed", "\"fast\""}.ApplyValue(&other);
    EXPECT_EQ(other.speed, 2.5f);
    // Of the two unusable differences, the unknown field and the text, just one leaves an error.
    // Neither throws.
    EXPECT_EQ(TakeErrors().size(), 1u);
}
