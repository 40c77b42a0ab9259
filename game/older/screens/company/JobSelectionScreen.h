#pragma once
// JobSelectionScreen: what earlier versions asked before the job board: a lent bus, the company's own, or a ride into
// the open.

#include "game/older/screens/OlderPage.h"

namespace older {

class JobSelectionScreen : public OlderPage {
    COMPONENT(JobSelectionScreen, OlderPage)

protected:
    OlderView Describe() const override;
    void Begin() override;
    void Act() override;

private:
    void OpenBoard(int tab);
    void OpenQuickJobs();
    void OpenCompanyJobs();
    void AnnounceOpenWorld();
};

} // namespace older
