#pragma once
// HeadOffice: the company's headquarters, in its yard behind the bus. The house grows with each level, wears the
// company's colours and bears its name.
//
//   HeadOffice::askCompany = &DescribeOffice; // at the start, by the folder that knows the company
//   HeadOffice::Find()->Refresh();            // when it may have changed

#include "engine/maths/Color.h"
#include "engine/scene/Component.h"

#include <functional>
#include <string>

namespace world {

struct HeadOfficePlan {
    int level = 1; // 1 to 6; others count as the nearest
    engine::Color wall = engine::Color::FromHex(0xF2EBDC);
    engine::Color accent = engine::Color::FromHex(0xB3261E); // of its doors, bands and awnings
    engine::Color ink = engine::Color::FromHex(0x1F3A5F);    // of the name over the porch
    std::string name = {};

    bool operator==(const HeadOfficePlan&) const = default;
};

class HeadOffice : public engine::Component {
    COMPONENT(HeadOffice, Component)

public:
    static inline std::function<HeadOfficePlan()> askCompany = [] { return HeadOfficePlan(); };

    static HeadOffice& Add(engine::SceneObject& yard, engine::Vector3 place);
    // None in scenes without a yard.
    static engine::Ref<HeadOffice> Find();

    void Refresh();
    float GetHeight() const; // metres, with what stands on its roof

private:
    void WhenStarted() { Refresh(); }

    HeadOfficePlan _plan; // as it stands there
    engine::Ref<engine::SceneObject> _house;
};

} // namespace world
