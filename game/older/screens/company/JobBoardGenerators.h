#pragma once
// JobBoardGenerators: shows what earlier versions would offer on the job boards, and puts it there.

#include "game/older/jobs/JobGenerators.h"
#include "game/older/screens/OlderPage.h"

namespace older {

class JobBoardGenerators : public OlderPage {
    COMPONENT(JobBoardGenerators, OlderPage)

protected:
    OlderView Describe() const override;
    void Begin() override { OnTab(); }
    void OnTab() override;
    void Act() override;

private:
    bool IsToday() const { return GetTab() == 0; }
    bool IsOfContracts() const { return GetList() == 1; }

    std::vector<jobs::JobLevelData> _board;
};

} // namespace older
