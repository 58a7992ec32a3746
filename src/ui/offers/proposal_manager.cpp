#include "ui/offers/proposal_manager.h"

template struct Registered<ProposalManager>;
