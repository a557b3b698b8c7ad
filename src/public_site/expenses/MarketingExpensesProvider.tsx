import { createContext, type ReactNode, use } from 'react'
import { type MarketingExpenses, readExpenses } from './expenses'
import rows from './rows.json?raw'

const BUILT_IN = readExpenses(JSON.parse(rows))

const Expenses = createContext<MarketingExpenses | null>(null)

/** The expenses are part of the page's code; nothing is read from the back end. */
export const MarketingExpensesProvider = ({ children }: { children: ReactNode }) => (
  <Expenses value={BUILT_IN}>{children}</Expenses>
)

export function useMarketingExpenses(): MarketingExpenses {
  const expenses = use(Expenses)
  if (!expenses)
    throw new Error('useMarketingExpenses must be used within MarketingExpensesProvider')
  return expenses
}
