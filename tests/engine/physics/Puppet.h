/*
 * Builds a ragdoll from the skeleton file and measures how well it holds together. The constructor
 * walks the bones in file order, creates a plain object for each to find its place, and has
 * AddPart make a body wherever the bone has a box. AddPart finds the parent's body among the parts
 * made so far, so parents must come first in the file. Each hinge is also noted with its anchor
 * and rest angle, which Tear and Bend later compare with the actual pose.
 */
#pragma once
// A ragdoll like those in the game: the twelve parts of the real skeleton, joined by hinges.

#include "engine/physics/Physics.h"
#include "engine/scene/Resources.h"

// There is no destructor that removes the objects: whoever makes a puppet destroys `root` or
// closes the scene.
class Puppet {
public:
    // Standing at `feet`, turned by `angle`; mirrored it looks to the left.
    explicit Puppet(Vector2 feet, float angle = 0, bool isMirrored = false, const char* build = "normal") {
        root = Scene::Create("Puppet");
        root->SetPosition(Vector3(feet, 0));
        root->SetAngle(angle);
        if (isMirrored) root->SetLocalScale({-1, 1, 1});
        // Stays inactive until all bodies and hinges are in place, so the simulation doesn't meet
        // a half-built puppet.
        root->SetActive(false);

        // Read once and shared by all puppets; `boxes` below refers into it.
        static const Json skeleton = Resources::ReadJson("animation/skeleton.json");
        const Json& boxes = skeleton["builds"][build]["boxes"];
        std::map<std::string, Ref<SceneObject>> bones;
        for (const Json& bone : skeleton["builds"][build]["bones"]) {
            std::string name = bone["name"];
            if (bone["parent"].is_null() && name != "root") continue;
            // Bones are children of each other; the parts are all children of `root`.
            Ref<SceneObject> parent = bone["parent"].is_null() ? root : bones[bone["parent"]];
            // Bones below a skipped one find no parent here and are left out too, with everything
            // that hangs on them.
            if (!parent) continue;
            Ref<SceneObject> place = bones[name] = Scene::Create(name, parent);
            place->SetLocalPosition({bone["x"], bone["y"], 0});
            place->SetLocalAngle(bone["angle"]);
            if (boxes.contains(name)) AddPart(place, boxes[name], bone["parent"], bone["angle"]);
        }
        root->SetActive(true);
    }

    Ref<RigidBody> Part(std::string_view name) const {
        for (const Ref<RigidBody>& part : parts)
            if (part->Name() == name) return part;
        // AddPart relies on this empty result to recognise a part that has nothing to hang on.
        return {};
    }
    void Throw(Vector3 velocity) {
        for (const Ref<RigidBody>& part : parts) part->SetVelocity(velocity);
    }
    // How far the worst joint is torn apart.
    float Tear() const {
        float tear = 0;
        for (const Joined& joint : joints)
            tear = std::max(tear, Distance(Flat(joint.child->Position()),
                                           Flat(joint.parent->Object().PointToWorld(joint.anchor))));
        return tear;
    }
    // How far the worst joint has turned from rest.
    float Bend() const {
        float bend = 0;
        for (const Joined& joint : joints) {
            float turned = AngleBetween(joint.parent->Object().Angle(), joint.child->Object().Angle());
            // Rest angles are stored unmirrored. With a rest angle of 20, a mirrored puppet at
            // rest measures -20, and without the change of sign that would count as a bend of 40.
            if (joint.parent->Object().IsMirrored()) turned = -turned;
            bend = std::max(bend, std::abs(AngleBetween(joint.restAngle, turned)));
        }
        return bend;
    }
    float Speed() const {
        float speed = 0;
        for (const Ref<RigidBody>& part : parts) speed = std::max(speed, Length(part->Velocity()));
        return speed;
    }

    Ref<SceneObject> root;
    std::vector<Ref<RigidBody>> parts;  // parents before their children

private:
    struct Joined {
        Ref<RigidBody> parent, child;
        // In the parent's local space: where the child's origin was when the puppet was built.
        Vector3 anchor;
        float restAngle;
    };
    std::vector<Joined> joints;

    void AddPart(const Ref<SceneObject>& place, const Json& box, const std::string& parentName,
                 float restAngle) {
        Ref<SceneObject> object = Scene::Create(place->Name(), root);
        object->SetLayer("CharacterParts");
        // The part isn't a child of the bone's object, so it takes over the world position and
        // rotation that the chain of bones produced.
        object->SetPosition(place->Position());
        object->SetRotation(place->Rotation());
        std::vector<Vector2> corners;
        // The box is a flat list of x and y in turn.
        for (std::size_t i = 0; i + 1 < box.size(); i += 2) corners.push_back({box[i], box[i + 1]});
        object->Add<PolygonCollider>()->Set(corners);
        Ref<RigidBody> body = object->Add<RigidBody>();
        if (Ref<RigidBody> parent = Part(parentName)) {
            // Masses shrink with each joint away from the first part: 1600, 640, 256 and so on.
            body->SetMass(parent->Mass() * 0.4f);
            Ref<HingeJoint> hinge = object->Add<HingeJoint>();
            hinge->Connect(parent);
            hinge->SetLimits(-30, 30, restAngle);
            Vector3 anchor = parent->Object().PointToLocal(object->Position());
            // The child turns around its own origin. The parent's anchor is that same point, so
            // the joint starts without a gap.
            hinge->SetAnchors({0, 0}, Flat(anchor));
            joints.push_back({parent, body, anchor, restAngle});
        } else {
            body->SetMass(1600);
        }
        parts.push_back(body);
    }
};
