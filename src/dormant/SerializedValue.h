#pragma once
// Values whose type is only known at run time, and the differences between two objects, as JSON.

#include <variant>

#include "engine/scene/Resources.h"
#include "utils/JsonConvert.h"

namespace Serialization {

ENUM(SerializedType, Boolean = 1, Integer = 2, Float = 3, String = 4, ObjectReference = 5, Vector2 = 6,
     Vector3 = 7, Vector4 = 8, Rect = 9, AnimationCurve = 10, Bounds = 11, Gradient = 12, Quaternion = 13,
     Generic = 14)

// A named value. Only the first seven types are supported.
class SerializedValue {
public:
    // In the order of SerializedType.
    using Any =
        std::variant<std::monostate, bool, int, float, std::string, Ref<SceneObject>, ::Vector2, ::Vector3>;

    RECORD(SerializedValue, boolValue, intValue, floatValue, stringValue, objectValue, vector2Value,
           vector3Value, parameterType, parameterName)
    SerializedValue() = default;
    SerializedValue(const Any& value, std::string name);
    SerializedValue(SerializedType type, std::string name);

    const std::string& Name() const { return parameterName; }
    SerializedType Type() const { return parameterType; }
    void SetParameterType(SerializedType type) { parameterType = type; }
    Any Value() const;
    void SetValue(const Any& value);  // throws if the value has another type

private:
    bool boolValue = false;
    int intValue = 0;
    float floatValue = 0;
    std::string stringValue;
    Ref<SceneObject> objectValue;
    ::Vector2 vector2Value{0};
    ::Vector3 vector3Value{0};
    SerializedType parameterType{};  // 0: no type
    std::string parameterName;
};

// A value of any type as JSON, with the name of its type.
class JSONSerializedValue {
public:
    RECORD(JSONSerializedValue, json, type)

    template <class T>
    void SetValue(const T& value) {
        json = JsonConvert::SerializeObject(value);
        type = ClassInfo::NameOf(typeid(T));
    }
    // Returns nullopt if nothing is stored or the stored value isn't a T.
    template <class T>
    std::optional<T> Value() const {
        if (json.empty() || type != ClassInfo::NameOf(typeid(T))) return {};
        return JsonConvert::DeserializeObject<T>(json);
    }
    const std::string& Type() const { return type; }

private:
    std::string json, type;
};

// A new value for one field of an object.
struct SerializedField {
    RECORD(SerializedField, field, jsonValue)
    std::string field, jsonValue;
    // Does nothing if the object has no such field. A value of the wrong type is logged and ignored.
    void ApplyValue(const Ref<Referable>& object) const;
};

}  // namespace Serialization

namespace SerializeUtility {

using Marker = std::function<bool(const FieldInfo&)>;  // true: include this field

const FieldInfo* GetDeepField(const ClassInfo& type, const std::string& name);  // also finds inherited fields
const std::vector<FieldInfo>& GetDeepFields(const ClassInfo& type);
Dictionary<std::string, Json> FindFields(const Referable& object, const Marker& marker);
// Returns the marked fields that differ between the two objects, with their values in `instance`.
std::vector<Serialization::SerializedField> DiffFields(const Referable& original, const Referable& instance,
                                                       const Marker& marker);

}  // namespace SerializeUtility
