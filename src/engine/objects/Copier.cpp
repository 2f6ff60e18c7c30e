/*
 * Copies object trees and single objects through their class descriptions, in two passes joined by
 * the `copy` field of each source. The first pass makes the new objects, copies their values and
 * leaves in each source a pointer to its twin. The second goes over the copied members and swaps a
 * reference to a marked source for its twin. In a tree it starts only when the first is through,
 * because a member can refer to an object that comes later in the walk. The marks are cleared at
 * the end, or the next copy would redirect references to these twins.
 */
#include "engine/objects/Copier.h"

#include "engine/objects/Life.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"

namespace Engine {

struct CopyPlan {
    struct Field {
        void* (*address)(void*);
        const TypeInfo* type;
        bool redirected;  // holds references or pointers somewhere inside
    };
    std::vector<Field> fields;
};

namespace {

// Judges by declared types alone, without a value. `seen` ends the recursion for a record that
// contains itself: a record with a list of its own kind and a number meets itself in the list,
// gets false there, and ends as false. A seen record can answer false because a reference found
// anywhere goes straight up as true.
bool HoldsReferences(const TypeInfo& type, std::vector<const ClassInfo*>& seen) {
    switch (type.kind) {
        case Kind::Reference:
        case Kind::Pointer:
            return true;
        case Kind::List:
        case Kind::Optional:
            return HoldsReferences(type.element(), seen);
        case Kind::Map:
            return HoldsReferences(type.key(), seen) || HoldsReferences(type.element(), seen);
        case Kind::Record: {
            const ClassInfo* record = type.record();
            if (std::find(seen.begin(), seen.end(), record) != seen.end()) return false;
            seen.push_back(record);
            for (const Member* member : record->AllMembers()) {
                if (member->field && HoldsReferences(member->type(), seen)) return true;
            }
            return false;
        }
        default:
            return false;
    }
}

const CopyPlan& PlanOf(const ClassInfo& type) {
    if (!type.copyPlan) {
        type.copyPlan = std::make_shared<CopyPlan>();
        for (const Member* member : type.AllMembers()) {
            if (!member->field) continue;
            // Each member needs its own list. With a shared one, the second of two members of the
            // same record type would count as free of references, just because the first had been
            // looked at.
            std::vector<const ClassInfo*> seen;
            const TypeInfo& memberType = member->type();
            type.copyPlan->fields.push_back({member->field, &memberType, HoldsReferences(memberType, seen)});
        }
    }
    return *type.copyPlan;
}

}  // namespace

// Copies what the references say, not what they should mean in the copy, so RedirectMembers has to
// follow. Both objects must be of the given class, as the plan's accessors are applied to both.
void Copier::CopyMembers(const Object* from, Object* to, const ClassInfo& type) {
    for (const CopyPlan::Field& field : PlanOf(type).fields) {
        field.type->copy(field.address(to), field.address(const_cast<Object*>(from)));
    }
}

void Copier::CopyAlone(const Object* from, Object* to, const ClassInfo& type) {
    CopyMembers(from, to, type);
    // Only this one object is marked, so a reference to itself becomes one to the copy, while
    // references to others stay as they are.
    const_cast<Object*>(from)->copy = to;
    RedirectMembers(to, type);
    const_cast<Object*>(from)->copy = nullptr;
}

void Copier::RedirectMembers(Object* copy, const ClassInfo& type) {
    for (const CopyPlan::Field& field : PlanOf(type).fields) {
        if (field.redirected) Redirect(field.address(copy), *field.type);
    }
}

// References to an object that was copied along now mean the copy; records behind pointers are no longer shared.
void Copier::Redirect(void* value, const TypeInfo& type) {
    switch (type.kind) {
        case Kind::Reference:
            // A null reference, or one to an object outside the copied tree, has no twin to turn
            // to and keeps its value.
            if (Object* target = type.getReference(value); target && target->copy) {
                type.setReference(value, target->copy);
            }
            break;
        case Kind::Optional:
        case Kind::List:
        case Kind::Map:
            for (std::size_t i = 0, count = type.count(value); i < count; i++)
                Redirect(type.at(value, i), type.element());
            break;
        case Kind::Record:
            for (const Member* member : type.record()->AllMembers()) {
                if (member->field) Redirect(member->field(value), member->type());
            }
            break;
        case Kind::Pointer: {
            auto* shared = static_cast<Record*>(type.getPointer(value));
            if (!shared) break;
            // Looked up by the actual class of the record, not by the declared one, so that a
            // derived record stays derived with all its members.
            const ClassInfo* actual = Register::Find(typeid(*shared));
            // Without a way to make a new one, the copy goes on sharing the record.
            if (!actual->create) break;
            void* own = actual->create();
            for (const Member* member : actual->AllMembers()) {
                if (!member->field) continue;
                member->type().copy(member->field(own), member->field(shared));
                // Comes after the copying of the member, which would otherwise overwrite it.
                // Pointers inside the new record get records of their own in the same way; two
                // pointers to one record end up with one each.
                Redirect(member->field(own), member->type());
            }
            type.setPointer(value, own);
            break;
        }
        default:
            break;
    }
}

SceneObject* Copier::CopyObjects(const SceneObject* source) {
    SceneObject* copy = Life::Make(source->name);
    const_cast<SceneObject*>(source)->copy = copy;
    copy->tag = source->tag;
    copy->layer = source->layer;
    copy->activeSelf = source->activeSelf;
    copy->localPosition = source->localPosition;
    copy->localRotation = source->localRotation;
    copy->localScale = source->localScale;
    copy->components.reserve(source->components.size());
    for (Component* component : source->components) {
        // A component that leaves alone is left out. When the whole object is leaving, its
        // components are flagged as well, and without the second test the copy would come out
        // empty.
        if (component->leaving && !source->leaving) continue;  // a tree can also be copied while it goes
        const ClassInfo& type = component->Class();
        auto* twin = static_cast<Component*>(type.CreateObject());
        if (!twin) {
            Log::Error("[" + source->name + "] " + type.name + " can't be copied: it isn't registered");
            continue;
        }
        // Settle calls OnAttach, so that hook still sees the values of a new component; the
        // members copied below overwrite what it has set in them.
        Life::Settle(twin, copy, type);
        twin->enabledSwitch = component->enabledSwitch;
        component->copy = twin;
        CopyMembers(component, twin, type);
    }
    copy->children.reserve(source->children.size());
    for (const SceneObject* child : source->children) {
        if (child->leaving && !source->leaving) continue;
        SceneObject* twin = CopyObjects(child);
        twin->parent = copy;
        copy->children.push_back(twin);
    }
    return copy;
}

// Walks the source and not the copy, because the marks are there. A component without a twin was
// left out of the first pass and is skipped.
void Copier::FinishTree(const SceneObject* source) {
    for (Component* component : source->components) {
        if (component->copy) RedirectMembers(component->copy, component->Class());
    }
    for (const SceneObject* child : source->children) FinishTree(child);
}

SceneObject* Copier::CopyTree(const SceneObject* source, const Component* wanted, Component** twin) {
    SceneObject* copy = CopyObjects(source);
    FinishTree(source);
    // Must be read before the marks are cleared. The result is null when the wanted component was
    // left out of the copy.
    if (wanted) *twin = static_cast<Component*>(wanted->copy);
    const std::function<void(const SceneObject*)> forget = [&](const SceneObject* one) {
        const_cast<SceneObject*>(one)->copy = nullptr;
        for (Component* component : one->components) component->copy = nullptr;
        for (const SceneObject* child : one->children) forget(child);
    };
    forget(source);
    return copy;
}

// Pairs by position, parents before children, so the copy must still have the same components and
// children in the same order. Where it has fewer, `at` throws.
Copier::Twins Copier::TwinsOf(const SceneObject* source, const SceneObject* copy) {
    Twins twins{{source, copy}};
    for (std::size_t i = 0; i < source->components.size(); i++) {
        twins.emplace_back(source->components[i], copy->components.at(i));
    }
    for (std::size_t i = 0; i < source->children.size(); i++) {
        std::ranges::move(TwinsOf(source->children[i], copy->children.at(i)), std::back_inserter(twins));
    }
    return twins;
}

void Copier::CopyAgain(const Twins& twins) {
    // All marks are set before any member is copied, so each component can be redirected right
    // after its copying, even when it refers to a later one.
    for (const auto& [source, copy] : twins) source->copy = copy;
    for (const auto& [source, copy] : twins) {
        const auto* component = dynamic_cast<Component*>(source.Readable());
        // The pairs of scene objects drop out here: their names, layers and placement aren't
        // copied again.
        if (!component || !copy) continue;
        static_cast<Component*>(copy.Readable())->enabledSwitch = component->enabledSwitch;
        CopyMembers(component, copy, component->Class());
        RedirectMembers(copy, component->Class());
    }
    for (const auto& [source, copy] : twins) source->copy = nullptr;
}

}  // namespace Engine
