#include "dormant/SerializedValue.h"

#include "utils/CustomDebug.h"

namespace Serialization {

SerializedValue::SerializedValue(const Any& value, std::string name)
    : SerializedValue(SerializedType(value.index()), std::move(name)) {
    SetValue(value);
}

SerializedValue::SerializedValue(SerializedType type, std::string name)
    : parameterType(type), parameterName(std::move(name)) {}

SerializedValue::Any SerializedValue::Value() const {
    switch (parameterType) {
        case SerializedType::Boolean:
            return boolValue;
        case SerializedType::Integer:
            return intValue;
        case SerializedType::Float:
            return floatValue;
        case SerializedType::String:
            return stringValue;
        case SerializedType::ObjectReference:
            return objectValue;
        case SerializedType::Vector2:
            return vector2Value;
        case SerializedType::Vector3:
            return vector3Value;
        default:
            return {};
    }
}

void SerializedValue::SetValue(const Any& value) {
    switch (parameterType) {
        case SerializedType::Boolean:
            boolValue = std::get<bool>(value);
            break;
        case SerializedType::Integer:
            intValue = std::get<int>(value);
            break;
        case SerializedType::Float:
            floatValue = std::get<float>(value);
            break;
        case SerializedType::String:
            stringValue = std::get<std::string>(value);
            break;
        case SerializedType::ObjectReference:
            objectValue = std::get<Ref<SceneObject>>(value);
            break;
        case SerializedType::Vector2:
            vector2Value = std::get<::Vector2>(value);
            break;
        case SerializedType::Vector3:
            vector3Value = std::get<::Vector3>(value);
            break;
        default:
            break;
    }
}

void SerializedField::ApplyValue(const Ref<Referable>& object) const {
    const ClassInfo* type = object ? ClassInfo::Of(*object) : nullptr;
    const FieldInfo* info = type ? SerializeUtility::GetDeepField(*type, field) : nullptr;
    if (!info) return;
    Reader reader("stored field " + field);
    info->type->read(static_cast<char*>(type->fromReferable(object.Get())) + info->offset,
                     ParseJson(jsonValue), reader);
}

}  // namespace Serialization

const FieldInfo* SerializeUtility::GetDeepField(const ClassInfo& type, const std::string& name) {
    return type.FindField(name);
}

const std::vector<FieldInfo>& SerializeUtility::GetDeepFields(const ClassInfo& type) {
    return type.fields;
}

Dictionary<std::string, Json> SerializeUtility::FindFields(const Referable& object, const Marker& marker) {
    Dictionary<std::string, Json> found;
    const ClassInfo* type = ClassInfo::Of(object);
    if (!type || !marker) return found;
    const void* start = type->fromReferable(const_cast<Referable*>(&object));
    for (const FieldInfo& field : GetDeepFields(*type))
        if (marker(field))
            found[field.name] = field.type->write(static_cast<const char*>(start) + field.offset);
    return found;
}

std::vector<Serialization::SerializedField> SerializeUtility::DiffFields(const Referable& original,
                                                                         const Referable& instance,
                                                                         const Marker& marker) {
    std::vector<Serialization::SerializedField> differences;
    const Dictionary<std::string, Json> before = FindFields(original, marker);
    for (const auto& [name, value] : FindFields(instance, marker)) {
        const Json* old = before.Find(name);
        if (!old || *old == value) continue;
        differences.push_back({name, WriteJson(value)});
        CustomDebug::Log(name + " : " + differences.back().jsonValue);
    }
    return differences;
}
