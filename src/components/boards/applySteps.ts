/** The states of an application for a role, as its centre and its forms word them. */
import { ApplyFlowStep, type ApplyFlow } from '../../types/onboarding'

interface ApplyStep {
  name: string
  describe: string
  picture: string
}

const [form, waiting, passed, failed] = [
  'register_icon',
  'register_icon_examing',
  'register_icon_done',
  'register_icon_error',
].map(name => `/static/me/${name}.png`)

export const applySteps: Record<ApplyFlowStep, ApplyStep> = {
  [ApplyFlowStep.STEP_FILL]: { name: '完善信息', describe: '请正确填写注册信息', picture: form },
  [ApplyFlowStep.STEP_SUBMITTED]: { name: '已提交', describe: '请等待审核', picture: passed },
  [ApplyFlowStep.STEP_REVIEWING]: {
    name: '审核中',
    describe: '我们将在1-7个工作日内完成审核，请耐心等待',
    picture: waiting,
  },
  [ApplyFlowStep.STEP_PASSED]: { name: '通过', describe: '您的申请已通过', picture: passed },
  [ApplyFlowStep.STEP_FAILED]: { name: '未通过', describe: '请修改信息', picture: failed },
  [ApplyFlowStep.STEP_DISABLED]: { name: '已禁用', describe: '账户已禁用', picture: failed },
}

/** The present state, which ends the history; undefined where there is none that the app knows. */
export function presentStep(flows: ApplyFlow[] | undefined): ApplyFlowStep | undefined {
  const step = Number(flows?.at(-1)?.step ?? NaN)
  return step in applySteps ? step : undefined
}
